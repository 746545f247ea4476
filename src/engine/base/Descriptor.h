#pragma once

#include <unistd.h>
#include <utility>

/// Owns an open file or socket of the operating system, and closes it.
class Descriptor {
public:
    Descriptor() = default;
    explicit Descriptor(int number) : number(number) {}
    Descriptor(Descriptor&& other) noexcept : number(std::exchange(other.number, -1)) {}

    Descriptor& operator=(Descriptor other) noexcept {
        std::swap(number, other.number);
        return *this;
    }

    ~Descriptor() {
        if (number >= 0)
            close(number);
    }

    int Number() const { return number; }
    explicit operator bool() const { return number >= 0; }

private:
    int number = -1;
};
