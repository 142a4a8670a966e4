#pragma once

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace app
{

// Runs the game as a child process, and reads its output. The destructor kills it if it still runs.
class GameProcess
{
public:
    explicit GameProcess(const std::string& options)
        : _output(popen(("echo $$; exec " PROGRAM " " + options + " 2>&1").c_str(), "r")),
          _pid(std::stoi(ReadLine()))
    {
    }
    ~GameProcess()
    {
        if (!_output)
            return;
        Signal(SIGKILL);
        WaitForExit();
    }
    GameProcess(const GameProcess&) = delete;

    std::string ReadLine()
    {
        std::string line;
        for (int letter; (letter = std::fgetc(_output)) != EOF && letter != '\n';)
            line += char(letter);
        return line;
    }

    // Reads the output until a line contains the text, skipping log lines. False: the output has ended.
    bool WaitForOutput(const std::string& text)
    {
        while (!std::feof(_output))
            if (ReadLine().find(text) != std::string::npos)
                return true;
        return false;
    }

    // Reads the output until the program ends.
    std::string ReadToEnd()
    {
        std::string rest;
        while (!std::feof(_output))
            rest += ReadLine() + "\n";
        return rest;
    }

    // Peak memory use so far, in kB.
    long PeakMemory() const
    {
        std::ifstream status("/proc/" + std::to_string(_pid) + "/status");
        std::string word;
        while (status >> word && word != "VmHWM:")
            ;
        long peak = 0;
        status >> peak;
        return peak;
    }

    // CPU time used so far by all its threads.
    double CpuSeconds() const
    {
        std::ifstream status("/proc/" + std::to_string(_pid) + "/stat");
        std::string word;
        for (int i = 0; i < 13; ++i)
            status >> word;
        long user = 0, system = 0;
        status >> user >> system;
        return double(user + system) / double(sysconf(_SC_CLK_TCK));
    }

    // Whether it listens on any TCP port.
    bool Listens() const
    {
        const std::string process = "/proc/" + std::to_string(_pid);
        std::string sockets;
        for (const auto& file : std::filesystem::directory_iterator(process + "/fd"))
        {
            std::error_code closed;
            sockets += std::filesystem::read_symlink(file.path(), closed).string() + " ";
        }
        for (const char* table : {"/net/tcp", "/net/tcp6"})
        {
            std::ifstream lines(process + table);
            for (std::string line; std::getline(lines, line);)
            {
                std::istringstream words(line);
                std::string number, local, remote, state, inode;
                words >> number >> local >> remote >> state;
                for (int i = 0; i < 6; ++i)
                    words >> inode;
                if (state == "0A" && sockets.find("socket:[" + inode + "]") != sockets.npos)
                    return true;
            }
        }
        return false;
    }

    void Signal(int signal) { kill(_pid, signal); }

    // Waits until the program ends. Returns its exit code.
    int WaitForExit()
    {
        while (std::fgetc(_output) != EOF)
            ;
        int status = pclose(std::exchange(_output, nullptr));
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

private:
    std::FILE* _output;
    int _pid;
};

} // namespace app
