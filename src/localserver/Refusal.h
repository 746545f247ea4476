#pragma once

#include <stdexcept>
#include <string>

/// Thrown by a rule of the server that says no. The request then changes nothing, and its reply is this text.
class Refusal : public std::runtime_error {
public:
    enum class Status { BadRequest = 400, Unauthorized = 401, NotFound = 404 };

    explicit Refusal(const std::string& reason, Status status = Status::BadRequest)
        : std::runtime_error(reason), status(status) {}

    Status status;
};
