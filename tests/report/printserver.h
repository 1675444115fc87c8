// A print server of a test's own, with the queues "Laser" and "Tinta"; the second is the usual one.
#pragma once

#include <cups/cups.h>
#include <filesystem>
#include <string>
#include <thread>
#include <vector>

class PrintServer
{
public:
    explicit PrintServer(const std::filesystem::path &socket);
    ~PrintServer();
    PrintServer(const PrintServer &) = delete;

    // Between two print jobs only: the server has its own thread.
    ipp_status_t answer = IPP_STATUS_OK; // to new jobs
    std::vector<std::string> printed;    // the documents of those that it took

private:
    void serve(const std::stop_token &stop);
    bool answerRequest(http_t *client);

    int listening_;
    std::jthread thread_;
};
