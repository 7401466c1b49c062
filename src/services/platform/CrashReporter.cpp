/*
 * Writes a report to disk when a fatal signal arrives or an error is reported, and hands the kept
 * reports out for delivery. `Install` prepares the path, the heading and the handlers in advance,
 * and `SetUserMetadata` renews the heading, so that the handler has little more to do than write.
 * A delivered crash moves from the kept folder to the unread file, and the offer to the player
 * moves it on to the last-crash file. Delivered error reports are deleted.
 */
#include "services/platform/CrashReporter.h"

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <csignal>

#include "core/platform/Platform.h"
#include "core/text/QelLocalization.h"
#include "core/util/Guid.h"
#include "engine/base/Log.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/scene/World.h"
#include "engine/storage/UserFolder.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view keptFolder = "crashes/new";
constexpr std::string_view unreadCrash = "crashes/unread.txt";
constexpr std::string_view readCrash = "crashes/last-crash.txt";
// `MarkDelivered` tells crashes from reported errors by this start of the file name.
constexpr std::string_view crashPrefix = "crash-";

struct FatalSignal {
    int number;
    std::string_view name;
    // What was in force before `Install`; the handler puts it back before it raises the signal
    // again.
    struct sigaction previous = {};
};

// A signal handler may not allocate, so everything that it needs is made ready beforehand.
FatalSignal fatalSignals[] = {{SIGSEGV, "Invalid memory access\n"},
                              {SIGBUS, "Bus error\n"},
                              {SIGFPE, "Arithmetic error\n"},
                              {SIGILL, "Illegal instruction\n"},
                              {SIGABRT, "Aborted\n"}};
std::string reportPath;
std::string reportHeading;
/// The handler runs on this, because the crash may be an overflow of the ordinary stack.
alignas(16) char handlerStack[1 << 16];

void WriteReport(std::string_view cause) {
    // O_EXCL makes this fail if the file exists, so a second fatal signal in the same run leaves
    // the first report as it is.
    const int file = open(reportPath.c_str(), O_WRONLY | O_CREAT | O_EXCL, 0600);
    if (file < 0) return;
    // The cause and the version come first and a blank line follows, at which `ShowCrash` cuts off
    // its summary.
    for (const std::string_view text : {cause, std::string_view(reportHeading)}) {
        if (write(file, text.data(), text.size()) < 0) break;
    }
    void* frames[64];
    // Writes straight to the file, whereas `backtrace_symbols` would allocate its result. At most
    // 64 frames are listed.
    backtrace_symbols_fd(frames, backtrace(frames, std::size(frames)), file);
    close(file);
}

void OnFatalSignal(int number) {
    // The search cannot fail, because the handler is installed only for the signals in this table.
    const FatalSignal& signal = *std::ranges::find(fatalSignals, number, &FatalSignal::number);
    WriteReport(signal.name);
    // With the former action back in place, raising the signal again lets the process end as it
    // would have without this handler. The signal is blocked while the handler runs, so it takes
    // effect on return.
    sigaction(number, &signal.previous, nullptr);
    raise(number);
}

fs::path NameNewReport(std::string_view prefix) {
    return UserFolder::Locate(fmt::format("{}/{}{}.txt", keptFolder, prefix, NewGuid()));
}

void ShowCrash() {
    const fs::path file = UserFolder::Locate(readCrash);
    const std::string text = ReadWholeFile(file).value_or("");
    // If there is no blank line, `find` gives npos and the whole text is shown.
    const std::string summary = text.substr(0, text.find("\n\n"));
    SimplePopupController::Instance()->ShowMessage(
        "!!CRASH_REPORT_TITLE",
        fmt::format("{}\n\n{}\n{}", summary, QelLocalization::Get("!!CRASH_REPORT_PLACE"), readCrash));
}

void DeleteCrash() {
    std::error_code ignored;
    fs::remove(UserFolder::Locate(readCrash), ignored);
}

}  // namespace

CrashReporter& CrashReporter::Instance() {
    return WorldService<CrashReporter>();
}

void CrashReporter::Install() {
    // A second run would save this handler as its own predecessor, and a crash would then raise
    // the signal without end.
    if (!signalHandlers.empty()) return;
    std::error_code ignored;
    // The folder has to exist before a crash, since the handler only opens the file.
    fs::create_directories(UserFolder::Locate(keptFolder), ignored);
    reportPath = NameNewReport(crashPrefix);
    PrepareHeading();

    void* frame = nullptr;
    backtrace(&frame, 1);  // the first call loads a library, which the handler could not do safely
    stack_t stack{};
    // An alternate stack that is already set is left in use.
    if (sigaltstack(nullptr, &stack) == 0 && stack.ss_flags == SS_DISABLE) {
        stack = {.ss_sp = handlerStack, .ss_flags = 0, .ss_size = sizeof handlerStack};
        sigaltstack(&stack, nullptr);
    }

    struct sigaction action = {};
    action.sa_handler = OnFatalSignal;
    action.sa_flags = SA_ONSTACK;
    for (FatalSignal& signal : fatalSignals) {
        sigaction(signal.number, &action, &signal.previous);
        // Keeping a reference is allowed here because the table is static and outlives the stored
        // function.
        signalHandlers.emplace_back([&signal] { sigaction(signal.number, &signal.previous, nullptr); });
    }
}

void CrashReporter::SetUserMetadata(std::string_view key, std::string_view value) {
    metadata[std::string(key)] = value;
    // Renewed at every change, because the handler cannot format text itself.
    PrepareHeading();
}

void CrashReporter::PrepareHeading() const {
    reportHeading = fmt::format("Version {}\n\n{}\n", Platform::GetClientReleaseVersion(), DescribeMetadata());
}

std::string CrashReporter::DescribeMetadata() const {
    std::string lines;
    for (const auto& [key, value] : metadata) lines += fmt::format("{}: {}\n", key, value);
    return lines;
}

void CrashReporter::ReportError(std::string_view title, std::string_view message) {
    Log::Warning("{}: {}", title, message);
    // A failed write is ignored; the error is in the log by then.
    std::ignore =
        WriteFileAtomically(NameNewReport("error-"), fmt::format("{}\n{}\n\n{}", title, message, DescribeMetadata()));
}

std::vector<CrashReport> CrashReporter::GetKeptReports() const {
    std::vector<CrashReport> reports;
    std::error_code ignored;
    // With an error code, a missing folder gives an empty range instead of an exception, so the
    // result is an empty list. Files that cannot be read are left out.
    for (const fs::directory_entry& entry : fs::directory_iterator(UserFolder::Locate(keptFolder), ignored)) {
        const auto written = std::chrono::file_clock::to_sys(entry.last_write_time(ignored));
        if (std::optional<std::string> text = ReadWholeFile(entry))
            reports.push_back({entry, std::move(*text), std::chrono::floor<std::chrono::milliseconds>(written)});
    }
    // Oldest first. `MarkDelivered` relies on this order when several crashes are delivered
    // together: each rename replaces the unread file, so the latest crash is the one that remains.
    std::ranges::sort(reports, {}, &CrashReport::time);
    return reports;
}

void CrashReporter::MarkDelivered(const CrashReport& report) {
    std::error_code ignored;
    if (report.file.filename().string().starts_with(crashPrefix))
        fs::rename(report.file, UserFolder::Locate(unreadCrash), ignored);
    // After a successful rename nothing is left here to remove. For an error report, or if the
    // rename failed, this deletes the file so that it is not sent again.
    fs::remove(report.file, ignored);
}

void CrashReporter::OfferLastCrash() {
    const Ref<SimplePopupController> popups = SimplePopupController::Instance();
    // Tested before the file is moved, so that without popups the crash stays unread for a later
    // offer.
    if (!popups) return;
    std::error_code isMissing;
    // Moving the file before the prompt means that a crash is offered once, even if the player
    // never answers. A failure normally means that there is no unread crash.
    fs::rename(UserFolder::Locate(unreadCrash), UserFolder::Locate(readCrash), isMissing);
    if (isMissing) return;

    popups->ShowPrompt({.title = "!!CRASH_REPORT_TITLE",
                        .body = "!!CRASH_REPORT_OFFER",
                        .positiveCallback = ShowCrash,
                        .negativeCallback = DeleteCrash,
                        .buttonText = "!!CRASH_REPORT_SHOW",
                        .noButtonText = "!!CRASH_REPORT_DELETE"});
}
