// Speaks as much of the printing protocol as it takes to list the queues and to send a job.
#include "report/printserver.h"

#include <poll.h>
#include <unistd.h>

// Listens on a local socket, makes it the default server of CUPS, and answers requests from a
// thread of its own until the object is destroyed. serve() accepts connections and keeps them
// open, and answerRequest() handles one request at a time on each, so creating a job and sending
// its document can share a connection. The test and the thread share the answer and the printed
// documents without a lock, so a test may touch them only while no job is under way. The thread
// starts last because it uses the listening socket at once.
PrintServer::PrintServer(const std::filesystem::path &socket)
{
    http_addrlist_t *address = httpAddrGetList(socket.c_str(), AF_LOCAL, nullptr);
    listening_ = httpAddrListen(&address->addr, 0);
    httpAddrFreeList(address);
    cupsSetServer(socket.c_str());
    thread_ = std::jthread([this](const std::stop_token &stop) { serve(stop); });
}

// Only the default server is reset here. The thread member then asks serve() to stop and waits for
// it, and serve() closes the sockets.
PrintServer::~PrintServer()
{
    cupsSetServer(nullptr);
}

void PrintServer::serve(const std::stop_token &stop)
{
    std::vector<http_t *> clients;
    while (!stop.stop_requested()) {
        pollfd caller{.fd = listening_, .events = POLLIN};
        // The waits last a millisecond, so a request to stop and the clients already connected are
        // soon looked at again.
        if (poll(&caller, 1, 1) > 0)
            clients.push_back(httpAcceptConnection(listening_, 1));
        std::erase_if(clients, [this](http_t *client) {
            // A client that hung up also counts as ready; reading its request then fails, and the
            // connection is closed and dropped.
            const bool gone = httpWait(client, 1) != 0 && !answerRequest(client);
            if (gone)
                httpClose(client);
            return gone;
        });
    }
    for (http_t *client : clients)
        httpClose(client);
    close(listening_);
}

bool PrintServer::answerRequest(http_t *client)
{
    char resource[HTTP_MAX_URI];
    http_state_t state = HTTP_STATE_WAITING;
    while (state == HTTP_STATE_WAITING)
        state = httpReadRequest(client, resource, sizeof resource);
    if (state != HTTP_STATE_POST)
        return false;
    while (httpUpdate(client) == HTTP_STATUS_CONTINUE) {
    }
    // A client that sent this expectation holds back the body until it gets the go-ahead.
    if (httpGetExpect(client) == HTTP_STATUS_CONTINUE)
        httpWriteResponse(client, HTTP_STATUS_CONTINUE);

    ipp_t *request = ippNew();
    ipp_state_t read = IPP_STATE_IDLE;
    while (read != IPP_STATE_DATA && read != IPP_STATE_ERROR)
        read = ippRead(client, request);
    // What follows the IPP attributes in the body is the document. Reading to the end also leaves
    // the connection ready for the next request.
    std::string document;
    char part[8192];
    for (ssize_t length = 0; (length = httpRead2(client, part, sizeof part)) > 0;)
        document.append(part, std::size_t(length));

    ipp_t *response = ippNewResponse(request);
    const auto addQueue = [&](const std::string &name) {
        // The separator starts a new group; without it the attributes of two queues would run
        // together as one printer.
        ippAddSeparator(response);
        ippAddString(response, IPP_TAG_PRINTER, IPP_TAG_NAME, "printer-name", nullptr, name.c_str());
        const std::string uri = "ipp://localhost/printers/" + name;
        ippAddString(response, IPP_TAG_PRINTER, IPP_TAG_URI, "printer-uri-supported", nullptr, uri.c_str());
        ippAddInteger(response, IPP_TAG_PRINTER, IPP_TAG_ENUM, "printer-state", IPP_PSTATE_IDLE);
        ippAddBoolean(response, IPP_TAG_PRINTER, "printer-is-accepting-jobs", 1);
    };
    switch (ippGetOperation(request)) {
    case IPP_OP_GET_PRINTER_ATTRIBUTES: {
        const std::string queue = ippGetString(ippFindAttribute(request, "printer-uri", IPP_TAG_URI), 0, nullptr);
        addQueue(queue.substr(queue.rfind('/') + 1));
        break;
    }
    case IPP_OP_CUPS_GET_PRINTERS:
        addQueue("Laser");
        addQueue("Tinta");
        break;
    case IPP_OP_CUPS_GET_DEFAULT:
        addQueue("Tinta");
        break;
    case IPP_OP_CREATE_JOB:
        // A refusal is given here, before any document is sent. Documents are recorded only by the
        // operation that sends them.
        ippSetStatusCode(response, answer);
        ippAddInteger(response, IPP_TAG_JOB, IPP_TAG_INTEGER, "job-id", 1);
        break;
    case IPP_OP_SEND_DOCUMENT:
        printed.push_back(document);
        break;
    default:
        ippSetStatusCode(response, IPP_STATUS_ERROR_OPERATION_NOT_SUPPORTED);
    }
    httpClearFields(client);
    httpSetField(client, HTTP_FIELD_CONTENT_TYPE, "application/ipp");
    // The length goes out as a header field, so it has to be set before the response line and the
    // headers are written.
    httpSetLength(client, ippLength(response));
    httpWriteResponse(client, HTTP_STATUS_OK);
    ippWrite(client, response);
    httpFlushWrite(client);
    ippDelete(request);
    ippDelete(response);
    return true;
}
