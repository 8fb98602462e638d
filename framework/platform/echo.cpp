#include "framework/platform/echo.h"

#include <netdb.h>
#include <netinet/icmp6.h>
#include <netinet/in.h>
#include <netinet/ip_icmp.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>

namespace Brindlekit {

std::shared_ptr<Echo> Echo::Open(const std::string& host, std::string& reason) {
    addrinfo *found = nullptr, wanted{};
    wanted.ai_socktype = SOCK_DGRAM;
    if (const int error = getaddrinfo(host.c_str(), nullptr, &wanted, &found); error != 0) {
        reason = gai_strerror(error);
        return nullptr;
    }
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> addresses(found, freeaddrinfo);
    const bool isNewer = found->ai_family == AF_INET6;
    const int handle = ::socket(found->ai_family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC,
                                isNewer ? static_cast<int>(IPPROTO_ICMPV6) : IPPROTO_ICMP);
    const int on = 1;
    if (handle < 0 || connect(handle, found->ai_addr, found->ai_addrlen) != 0 ||
        setsockopt(handle, SOL_SOCKET, SO_TIMESTAMP, &on, sizeof on) != 0) {
        reason = std::strerror(errno);
        if (handle >= 0) close(handle);
        return nullptr;
    }
    return std::shared_ptr<Echo>(new Echo(handle, isNewer));
}

Echo::~Echo() { close(socket); }

// Both kinds of packets begin alike: type, code, sum, id, sequence. The kernel fills in the sum and the id.
bool Echo::Send(std::uint16_t sequence) const {
    std::array<std::uint8_t, 64> packet{};
    packet[0] = isNewer ? ICMP6_ECHO_REQUEST : ICMP_ECHO;
    packet[6] = static_cast<std::uint8_t>(sequence >> 8);
    packet[7] = static_cast<std::uint8_t>(sequence);
    return send(socket, packet.data(), packet.size(), 0) == static_cast<ssize_t>(packet.size());
}

std::optional<Echo::Reply> Echo::Receive() const {
    std::array<std::uint8_t, 128> packet{};
    alignas(cmsghdr) std::array<char, 128> extra{};
    iovec part = {packet.data(), packet.size()};
    msghdr message{};
    message.msg_iov = &part, message.msg_iovlen = 1;
    message.msg_control = extra.data(), message.msg_controllen = extra.size();
    while (recvmsg(socket, &message, 0) >= 8) {
        if (packet[0] != (isNewer ? ICMP6_ECHO_REPLY : ICMP_ECHOREPLY)) continue;
        timeval time{};
        gettimeofday(&time, nullptr);
        const cmsghdr* header = CMSG_FIRSTHDR(&message);
        if (header && header->cmsg_type == SO_TIMESTAMP) std::memcpy(&time, CMSG_DATA(header), sizeof time);
        return Reply{static_cast<std::uint16_t>(packet[6] << 8 | packet[7]),
                     static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6};
    }
    return {};
}

}
