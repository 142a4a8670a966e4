#include "sdk/core/web/WeChatRobot.h"

#include "engine/assets/Data.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include "engine/values/Format.h"
#include "sdk/core/log/Log.h"
#include "sdk/core/log/Secrets.h"
#include "sdk/core/storage/KivoSettings.h"
#include "sdk/core/values/IdUtils.h"
#include "sdk/core/web/HttpClient.h"
#include <filesystem>
#include <regex>

namespace sdk
{

using engine::Format;
using engine::Future;

static constexpr auto Tag = "WeChatRobot";

namespace
{
// Response of the chat server to an upload or a message.
struct ChatResponse
{
    int errcode = 0;
    std::string errmsg, media_id;

    void Fields(auto& field)
    {
        field("errcode", errcode), field("errmsg", errmsg), field("media_id", media_id);
    }
};

struct FileData
{
    std::string media_id;

    void Fields(auto& field) { field("media_id", media_id); }
};

struct FileMessage
{
    std::string msgtype = "file";
    FileData file;

    void Fields(auto& field) { field("msgtype", msgtype), field("file", file); }
};
} // namespace

// ---------------------------------------------------------------- request body

static std::string KeyIn(const std::string& webhookUrl)
{
    const size_t query = webhookUrl.find('?');
    if (query == webhookUrl.npos)
        throw std::invalid_argument("WebHook URL中缺少query参数");
    std::smatch key;
    const std::string parameters = webhookUrl.substr(query);
    if (!std::regex_search(parameters, key, std::regex("[?&]key=([^&#]+)")))
        throw std::invalid_argument("WebHook URL中缺少key参数");
    return key[1];
}

static std::string ContentOf(const std::string& filePath)
{
    std::error_code missing;
    const auto size = std::filesystem::file_size(filePath, missing);
    if (missing)
        throw std::invalid_argument("文件不存在: " + filePath);
    if (size < WeChatRobot::MinFileSize)
        throw std::invalid_argument(Format("文件太小，最小大小为 {0} 字节", WeChatRobot::MinFileSize));
    if (size > WeChatRobot::MaxFileSize)
        throw std::invalid_argument("文件太大，最大大小为 20.0 MB");
    return engine::Files::Read(filePath).value_or("");
}

// Escapes quotes and line breaks, which would end the header.
static std::string Quoted(const std::string& name)
{
    std::string quoted = "\"";
    for (char letter : name)
        quoted += letter == '"'    ? "%22"
                  : letter == '\r' ? "%0D"
                  : letter == '\n' ? "%0A"
                                   : std::string(1, letter);
    return quoted + "\"";
}

static std::string FormData(const std::string& boundary, const std::string& fileName,
                            const std::string& content)
{
    const std::string begin = "--" + boundary + "\r\nContent-Disposition: form-data; name=";
    std::string form;
    for (const auto& [name, value] : {std::pair<std::string, std::string>("filename", fileName),
                                      {"filelength", std::to_string(content.size())},
                                      {"name", "media"}})
        form += begin + "\"" + name + "\"\r\n\r\n" + value + "\r\n";
    form += begin + "\"media\"; filename=" + Quoted(fileName) + "\r\n";
    form += "Content-Type: application/octet-stream\r\n\r\n" + content + "\r\n";
    return form + "--" + boundary + "--\r\n";
}

// ---------------------------------------------------------------- sending

static bool IsAllowed(const std::string& stage, const std::string& fileName)
{
    const bool isOn = KivoSettings::Instance().DebugMode.Get();
    if (!isOn)
        Log::W("企业微信发送已被 DebugMode gate 阻止: stage=" + stage + ", file=" + fileName, Tag);
    return isOn;
}

static constexpr auto UserAgent = "Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 "
                                  "(KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36";

static Future<ChatResponse> Post(std::string url, std::string contentType, std::string body,
                                 std::string action)
{
    const HttpResponse response = co_await engine::The<HttpClient>().SendRequest(
        {.Url = url,
         .Method = "POST",
         .Headers = {{"Content-Type", contentType},
                     {"Accept", "application/json, text/plain, */*"},
                     {"User-Agent", UserAgent}},
         .Body = body,
         .Timeout = 30,
         .LogPolicy = HttpLogPolicy::MetadataOnly});
    ChatResponse answer;
    if (engine::JsonResult result = engine::FromJson(response.Body, answer); !result)
        throw std::runtime_error("解析" + action + "响应失败: " + result.error);
    if (answer.errcode != 0)
        throw std::runtime_error(action + "失败: " + (answer.errmsg.empty() ? "未知错误" : answer.errmsg));
    co_return answer;
}

static Future<bool> Send(std::string filePath, std::string webhookUrl)
{
    const std::string key = KeyIn(webhookUrl);
    const std::string name = std::filesystem::path(filePath).filename().string();
    const std::string content = co_await engine::RunOnWorker([=] { return ContentOf(filePath); });
    if (!IsAllowed("before-upload", name))
        co_return false;
    const std::string boundary = "----WebKitFormBoundary" + IdUtils::UuidV4();
    const std::string server = webhookUrl.substr(0, webhookUrl.find('/', webhookUrl.find("//") + 2));
    const ChatResponse upload =
        co_await Post(server + "/cgi-bin/webhook/upload_media?key=" + key + "&type=file",
                      "multipart/form-data; boundary=" + boundary, FormData(boundary, name, content), "上传");
    if (upload.media_id.empty())
        throw std::runtime_error("上传响应中缺少media_id");
    Log::D("企业微信文件上传成功: " + ToSecretString(upload.media_id, 2), Tag);
    if (!IsAllowed("before-message", name))
        co_return false;
    co_await Post(webhookUrl, "application/json", engine::ToJson(FileMessage{.file = {upload.media_id}}),
                  "发送消息");
    Log::D("企业微信文件消息发送成功", Tag);
    co_return true;
}

Future<bool> WeChatRobot::SendFile(std::string filePath, std::string webhookUrl)
{
    try
    {
        co_return co_await Send(filePath, webhookUrl);
    }
    catch (const std::exception& error)
    {
        Log::E(std::string("企业微信机器人操作失败: ") + error.what(), Tag);
        co_return false;
    }
}

} // namespace sdk
