#include "sdk/debug/OfflineLogUpload.h"

#include "engine/host/Device.h"
#include "engine/host/Files.h"
#include "engine/tasks/Clock.h"
#include "engine/tasks/Threads.h"
#include "sdk/core/account/AccountDataStore.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/OfflineLog.h"
#include "sdk/core/start/KivoSdk.h"
#include "sdk/core/web/WeChatRobot.h"
#include <algorithm>
#include <cctype>
#include <filesystem>
#include <minizip/zip.h>

namespace sdk
{

using engine::Future;

static constexpr auto Tag = "OfflineLogUpload";

static void Check(int result)
{
    if (result != ZIP_OK)
        throw std::runtime_error("zip error " + std::to_string(result));
}

// Adds all files of the folder and its subfolders to a new ZIP archive, under their relative paths.
static void Pack(const std::string& folder, const std::string& archive, const std::tm& now)
{
    std::filesystem::create_directories(std::filesystem::path(archive).parent_path());
    std::unique_ptr<void, int (*)(zipFile)> zip(zipOpen(archive.c_str(), APPEND_STATUS_CREATE),
                                                [](zipFile file) { return zipClose(file, nullptr); });
    if (!zip)
        throw std::runtime_error("cannot write " + archive);
    const auto number = [](int part) { return uInt(part); };
    const zip_fileinfo info{.tmz_date = {number(now.tm_sec), number(now.tm_min), number(now.tm_hour),
                                         number(now.tm_mday), number(now.tm_mon), number(now.tm_year)}};
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    {
        if (!entry.is_regular_file())
            continue;
        const std::string name = std::filesystem::relative(entry.path(), folder).string();
        const std::string content = engine::Files::Read(entry.path().string()).value_or("");
        Check(zipOpenNewFileInZip(zip.get(), name.c_str(), &info, nullptr, 0, nullptr, 0, nullptr, Z_DEFLATED,
                                  Z_DEFAULT_COMPRESSION));
        Check(zipWriteInFileInZip(zip.get(), content.data(), unsigned(content.size())));
        Check(zipCloseFileInZip(zip.get()));
    }
    Check(zipClose(zip.release(), nullptr));
}

// The path of the ZIP archive. The user ID comes from a server, so characters that could form another path
// are removed.
static std::string ArchivePath()
{
    std::string uid = AccountDataStore::Instance().Uid();
    std::erase_if(
        uid, [](unsigned char letter) { return !std::isalnum(letter) && letter != '-' && letter != '_'; });
    return engine::ThisDevice().dataFolder + "/cache/" + KivoSdk::Details().AppId() + "_" +
           (uid.empty() ? "empty" : uid) + "_debug_log.zip";
}

static Future<std::string> MakeArchive()
{
    const std::string folder = OfflineLog::GetLogRootDir();
    if (folder.empty() || !engine::Files::Exists(folder))
    {
        Log::W("Log root directory is empty or does not exist. Cannot create ZIP file.", Tag);
        co_return "";
    }
    const std::string archive = ArchivePath();
    try
    {
        const std::tm now = engine::Clock::Local(engine::Clock::UnixMs());
        co_await engine::RunOnWorker([=] {
            Pack(folder, archive + ".part", now);
            std::filesystem::rename(archive + ".part", archive);
            return true;
        });
    }
    catch (const std::exception& error)
    {
        Log::E("创建ZIP文件失败:", Tag, &error);
        engine::Files::Remove(archive + ".part");
        co_return "";
    }
    Log::I("成功创建ZIP文件: " + archive, Tag);
    co_return archive;
}

static Future<bool> Send()
{
    const std::string webhook = KivoSdk::Spec().ChatWebhook;
    bool isSent = false;
    if (webhook.empty())
        Log::W("ChatWebhook is not set: there is no chat to send to", Tag);
    else if (const std::string archive = co_await OfflineLogUpload::GetLogZip(); !archive.empty())
        isSent = co_await WeChatRobot::SendFile(archive, webhook);
    Log::I(isSent ? "文件发送成功！" : "文件发送失败！", Tag);
    co_return isSent;
}

// Calls the function, unless its last call is still running: then returns the result of that one.
template <auto function> static auto CallOnce()
{
    struct Last
    {
        std::optional<decltype(function())> call;
    };
    auto& last = engine::The<Last>().call;
    if (!last || !last->Running())
        last = function();
    return *last;
}

Future<std::string> OfflineLogUpload::GetLogZip()
{
    return CallOnce<MakeArchive>();
}

Future<bool> OfflineLogUpload::SendLogToTqm()
{
    return CallOnce<Send>();
}

} // namespace sdk
