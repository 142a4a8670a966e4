#pragma once

#include "engine/tasks/Future.h"
#include <atomic>
#include <limits>
#include <string>

namespace sdk
{

// A file to download over HTTP or HTTPS.
struct Download
{
    std::string url;
    std::string file;   // target path; an existing file is replaced once all data is there
    float timeout = 60; // seconds of real time without received data
    long long maxBytes = std::numeric_limits<long long>::max(); // a larger file is an error

    // Keeps the data of a failed download as "FILE.part", and starts from there the next time. If the file on
    // the server may have changed since, the caller has to verify the result.
    bool canResume = false;

    // Progress. allBytes is 0 while the server hasn't sent the size.
    std::atomic<long long> receivedBytes = 0, allBytes = 0;

    std::atomic<bool> isCanceled = false; // set it to cancel the download, which then fails
};

// Downloads in the background. Completes with an error message, or with an empty string on success.
engine::Future<std::string> Fetch(std::shared_ptr<Download> download);

} // namespace sdk
