/*
 * Reads single files from ZIP archives in memory and builds such archives, both with libzip.
 * Reading opens the caller's bytes read-only, finds the entry by name and unpacks it step by step
 * under a limit. Writing collects the entries in a memory source and, once the archive is closed,
 * copies the finished bytes out of it.
 */
#include "engine/data/zip.h"

#include <fmt/core.h>
#include <zip.h>

#include <memory>
#include <stdexcept>

namespace racer::engine {
namespace {

using Archive = std::unique_ptr<zip_t, void (*)(zip_t*)>;
using File = std::unique_ptr<zip_file_t, int (*)(zip_file_t*)>;

Archive OpenArchive(std::string_view bytes) {
  // Rejects empty input, which the library accepts as an archive without files.
  if (bytes.empty()) throw std::runtime_error("no ZIP archive");
  zip_error_t error;
  zip_error_init(&error);
  // The first 0 leaves the bytes with the caller: the source refers to them without a copy, so
  // they must outlive the archive.
  zip_source_t* source = zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error);
  zip_t* archive = source ? zip_open_from_source(source, ZIP_RDONLY, &error) : nullptr;
  // An archive that opens takes over the source. If opening fails, the source still has to be
  // freed here.
  if (!archive && source) zip_source_free(source);
  zip_error_fini(&error);
  if (!archive) throw std::runtime_error("no ZIP archive");
  return Archive(archive, zip_discard);
}

}  // namespace

std::optional<std::string> ReadZipFile(std::string_view archive, std::string_view name,
                                       std::size_t limit) {
  const Archive opened = OpenArchive(archive);
  const zip_int64_t index = zip_name_locate(opened.get(), std::string(name).c_str(), 0);
  if (index < 0) return std::nullopt;
  const File file(zip_fopen_index(opened.get(), static_cast<zip_uint64_t>(index), 0), zip_fclose);
  if (!file) throw std::runtime_error(fmt::format("{} cannot be unpacked", name));
  // The archive may state a wrong size, so the limit applies to the unpacked data.
  std::string content;
  while (true) {
    constexpr std::size_t step = 64 * 1024;
    const std::size_t before = content.size();
    content.resize(before + step);
    const zip_int64_t got = zip_fread(file.get(), content.data() + before, step);
    if (got < 0) throw std::runtime_error(fmt::format("{} is damaged", name));
    content.resize(before + static_cast<std::size_t>(got));
    if (got == 0) return content;
    // Checked after each step, so memory can exceed the limit by up to 64 KiB. With a limit of
    // 100,000 bytes, a first step of 65,536 passes, and a second full one, making 131,072, throws.
    if (content.size() > limit) throw std::runtime_error(fmt::format("{} is too large", name));
  }
}

std::string WriteZip(const std::vector<ZipEntry>& entries) {
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  zip_t* archive = target ? zip_open_from_source(target, ZIP_CREATE, nullptr) : nullptr;
  if (!archive) throw std::bad_alloc();
  // zip_close releases the archive's hold on the source. This second hold keeps it alive for
  // reading the result.
  zip_source_keep(target);
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> result(target, zip_source_free);
  for (const ZipEntry& entry : entries) {
    // The content is not copied and is read only in zip_close, so `entries` must stay unchanged
    // until then.
    zip_source_t* content =
        zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
    const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), content, ZIP_FL_ENC_UTF_8);
    if (index < 0) throw std::invalid_argument(fmt::format("{} cannot be added", entry.name));
    zip_set_file_compression(archive, static_cast<zip_uint64_t>(index), ZIP_CM_STORE, 0);
  }
  if (zip_close(archive) != 0) throw std::runtime_error("no ZIP archive could be written");

  zip_stat_t size;
  zip_source_stat(target, &size);
  std::string bytes(size.size, '\0');
  zip_source_open(target);
  zip_source_read(target, bytes.data(), bytes.size());
  zip_source_close(target);
  return bytes;
}

}  // namespace racer::engine
