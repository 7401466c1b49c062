/*
 * Packs files into a zip archive in memory and reads such archives through libzip. The constructor
 * opens the bytes, then checks the path and stated size of each entry and builds a sorted list of
 * names. `Read` serves only names from that list and checks the content as it unpacks. `Pack`
 * keeps its own reference to the output source, so that the bytes can still be fetched once the
 * archive is closed.
 */
#include "core/codecs/ZipArchive.h"

#include <zip.h>

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/files/Assets.h"

namespace {

using Source = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;
using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;

/// The first of January 1980, in the date format of zip files.
constexpr zip_uint16_t fixedDate = 0x21;
/// What an archive without entries consists of: the record that ends its directory.
constexpr size_t emptyArchiveSize = 22;

// The source borrows the bytes, since the 0 tells libzip not to free them. They must outlive it.
Source MakeSource(std::string_view bytes) {
    Source source(zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr), zip_source_free);
    if (!source) throw std::bad_alloc();
    return source;
}

Zip Open(const Source& source, int flags) {
    zip_error_t error;
    zip_error_init(&error);
    Zip zip(zip_open_from_source(source.get(), flags, &error), zip_discard);
    // Copied before `zip_error_fini`, which may free the text.
    const std::string reason = zip_error_strerror(&error);
    zip_error_fini(&error);
    // A failed opening takes no reference, so this must throw before one is added below.
    if (!zip) Throw("The archive cannot be opened: {}", reason);
    zip_source_keep(source.get());  // The archive has taken over one reference.
    return zip;
}

void AddFile(zip_t* zip, const std::string& name, std::string_view bytes) {
    Source source = MakeSource(bytes);
    const zip_int64_t index = zip_file_add(zip, name.c_str(), source.get(), ZIP_FL_ENC_UTF_8);
    // On failure the library has not taken the source, and `source` still frees it.
    if (index < 0) Throw("{} cannot be packed: {}", name, zip_strerror(zip));
    static_cast<void>(source.release());  // The archive owns it now.
    // A date that changed with the time of packing would make equal files give different bytes.
    // 0x21 is 1 * 32 + 1: month 1, day 1, and year 0 counted from 1980.
    zip_file_set_dostime(zip, index, 0, fixedDate, 0);
}

// To be called after `zip_close`, since only closing writes the archive into the source.
std::string ReadAll(const Source& source) {
    zip_stat_t stat;
    if (zip_source_stat(source.get(), &stat) < 0 || zip_source_open(source.get()) < 0) Throw("The archive is lost");
    std::string bytes(stat.size, '\0');
    zip_source_read(source.get(), bytes.data(), bytes.size());
    zip_source_close(source.get());
    return bytes;
}

// Windows takes a backslash for a separator, so a path with one is refused outright.
bool IsSafePath(std::string_view path) {
    return !path.empty() && path.find('\\') == path.npos && Assets::StaysInsideRoot(path);
}

}  // namespace

// The archive reads from `bytes` as long as it is open, so the order of the members matters:
// `bytes` is made first and destroyed last. Being on the heap, the struct keeps its address when
// the `ZipArchive` is moved. The temporary source goes away after opening, and the archive lives
// on with its own reference.
struct ZipArchive::Opened {
    explicit Opened(std::string content)
        : bytes(std::move(content)), zip(Open(MakeSource(bytes), ZIP_RDONLY | ZIP_CHECKCONS)) {}

    const std::string bytes;
    const Zip zip;
};

std::string ZipArchive::Pack(const Files& files) {
    // The library writes nothing at all for an archive without entries.
    if (files.empty()) return std::string("PK\5\6").append(emptyArchiveSize - 4, '\0');

    const Source output = MakeSource({});
    Zip zip = Open(output, ZIP_TRUNCATE);
    // The entries borrow their bytes from `files`, which are read only on closing.
    for (const auto& [name, bytes] : files) AddFile(zip.get(), name, bytes);
    // A failed close does not free the archive, so its error can still be read and `zip` discards
    // it.
    if (zip_close(zip.get()) < 0) Throw("The archive cannot be written: {}", zip_strerror(zip.get()));
    static_cast<void>(zip.release());  // Closing has freed it.
    return ReadAll(output);
}

ZipArchive::ZipArchive(std::string bytes) {
    if (bytes.size() < emptyArchiveSize) Throw("The archive cannot be opened: it has only {} bytes", bytes.size());
    opened = std::make_unique<Opened>(std::move(bytes));

    // Counting down avoids a sum that huge stated sizes could overflow. Entries of 300 and 200 MiB
    // leave 12 of the 512, and a third of 13 MiB throws.
    size_t room = largestContent;
    for (zip_int64_t index = 0, count = zip_get_num_entries(opened->zip.get(), 0); index < count; ++index) {
        zip_stat_t entry;
        if (zip_stat_index(opened->zip.get(), index, 0, &entry) < 0) Throw("The archive's directory is damaged");
        const std::string_view name = entry.name;
        if (!IsSafePath(name)) Throw("The archive's entry \"{}\" leads out of its folder", name);
        if (entry.size > room) Throw("The archive unpacks to more than {} bytes", largestContent);
        room -= entry.size;
        if (!name.ends_with('/')) names.emplace_back(name);
    }
    // `Contains` searches by halves and relies on this order.
    std::ranges::sort(names);
}

// Defaulted here and not in the header, because destroying an `Opened` needs its full definition.
ZipArchive::ZipArchive(ZipArchive&&) noexcept = default;
ZipArchive& ZipArchive::operator=(ZipArchive&&) noexcept = default;
ZipArchive::~ZipArchive() = default;

bool ZipArchive::Contains(std::string_view name) const {
    return std::binary_search(names.begin(), names.end(), name);
}

std::optional<std::string> ZipArchive::Read(std::string_view name) const {
    // Past this point the file is known to be listed, so a failure throws.
    if (!Contains(name)) return std::nullopt;
    zip_t* zip = opened->zip.get();
    zip_stat_t entry;
    if (zip_stat(zip, std::string(name).c_str(), 0, &entry) < 0)
        Throw("{} cannot be read: {}", name, zip_strerror(zip));
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> file(zip_fopen_index(zip, entry.index, 0), zip_fclose);
    if (!file) Throw("{} cannot be read: {}", name, zip_strerror(zip));

    // The checksum is compared only by a read that meets the end, and the directory may lie about the size.
    std::string bytes(entry.size, '\0');
    char surplus = 0;
    const bool isWhole = std::cmp_equal(zip_fread(file.get(), bytes.data(), bytes.size()), bytes.size());
    // The second read must give exactly 0. A 1 means that the content goes on beyond its stated
    // size, and -1 that reading failed, as with a wrong checksum.
    if (!isWhole || zip_fread(file.get(), &surplus, 1) != 0) Throw("{} is damaged", name);
    return bytes;
}

void ZipArchive::Verify() const {
    // The content is dropped; the checks within `Read` are what counts.
    for (const std::string& name : names) Read(name);
}
