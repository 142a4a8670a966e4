#pragma once

#include "engine/core/Later.h"
#include <atomic>
#include <limits>
#include <string>

namespace sdk
{

// A file that comes over HTTP or HTTPS.
struct Download
{
    std::string url;
    std::string file;    // where it goes; there is nothing, or an older one, until all of it has come
    float patience = 60; // seconds of real time without a byte, after which it fails
    long long mostBytes = std::numeric_limits<long long>::max(); // a longer one fails

    // So far, and of all; 0: the server hasn't said how many there are.
    std::atomic<long long> receivedBytes = 0, allBytes = 0;

    std::atomic<bool> isCancelled = false; // set it, and it fails soon
};

// Carries it out beside the frames. Gives what went wrong; empty: the file is there.
engine::Later<std::string> Fetch(std::shared_ptr<Download> download);

} // namespace sdk
