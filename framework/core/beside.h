#pragma once

#include <functional>
#include <memory>

namespace Brindlekit {

// Slow work beside the game, one piece after the other: a disk may have to wake up first.
class Beside {
public:
    using Job = std::function<std::function<void()>()>;  // what it returns runs within Frame; it may be nothing

    explicit Beside(bool threads);
    ~Beside() { Finish(); }

    void Do(Job job);  // it may only use what it has captured
    void Deliver();
    void Finish();  // waits for all of it, but no longer than two seconds

private:
    struct Work;
    std::shared_ptr<Work> work;  // a thread that waits for a disk outlives us
};

}
