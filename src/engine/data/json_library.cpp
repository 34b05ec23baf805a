// The one place that compiles the JSON library.
#include <boost/json/src.hpp>
