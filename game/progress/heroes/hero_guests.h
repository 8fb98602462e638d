#pragma once

#include <vector>

// Heroes who come along for one run, which is paid once: another hero may play before it.
struct HeroGuests {
    static void Invite(int hero);
    static bool IsInvited(int hero);       // and has not played since
    static std::vector<int> SayGoodbye();  // those who have played and gone home, once
};
