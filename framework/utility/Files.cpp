/*
 * Wraps the engine's file functions so that the synchronous calls log failures of reading and
 * writing instead of passing them on. The text and copy functions are built on the byte functions
 * and share their error handling. The asynchronous write is different: its exception reaches
 * whoever awaits the task.
 */
#include "framework/utility/Files.h"

#include "engine/assets/Assets.h"
#include "engine/host/Files.h"
#include "engine/tasks/Threads.h"
#include "framework/core/LogKit.h"

namespace game::Utility
{

std::string Files::ReadStringByFile(const std::string& path)
{
    // An empty file and a failed read look the same here; use ReadBytesByFile to tell them apart.
    return ReadBytesByFile(path).value_or("");
}

std::optional<std::string> Files::ReadBytesByFile(const std::string& path)
{
    if (!engine::Files::Exists(path))
    {
        LogKit::I("path dont exists ! : " + path);
        return {};
    }
    std::optional<std::string> content = engine::Files::Read(path);
    if (!content)
        LogKit::E("Load text fail ! message:" + path);
    return content;
}

void Files::WriteBytesByFile(const std::string& path, const std::string& dataByte)
{
    try
    {
        engine::Files::Write(path, dataByte);
    }
    catch (const std::exception& error)
    {
        LogKit::E(std::string("File Write Fail! \n") + error.what());
    }
}

Task Files::WriteBytesByFileAsync(std::string filePath, std::string data)
{
    // The lambda holds its own copies of path and data for the worker.
    co_await RunOnWorker([=] {
        engine::Files::Write(filePath, data);
        return true;
    });
}

void Files::CopyStreamingAssetsFile(const std::string& form, const std::string& dest)
{
    std::string shipped = "StreamingAssets/" + form;
    if (Assets::Has(shipped))
        WriteBytesByFile(dest, Assets::Bytes(shipped));
    else
        LogKit::I("path dont exists ! : " + shipped);
}

} // namespace game::Utility
