#include "server/route.h"

// Reports that ask for no answer.
namespace racer::server {
namespace {

const Route reports[] = {{"report.page.open", +[](Player&) {}},
                         {"report.click.privacy.policy", +[](Player&) {}},
                         {"report.check.privacy.policy", +[](Player&) {}},
                         {"report.check.privacy.policy.service", +[](Player&) {}},
                         {"report.network.status", +[](Player&) {}},
                         {"report.download.build", +[](Player&) {}},
                         {"report.download.asset", +[](Player&) {}}};

}  // namespace
}  // namespace racer::server
