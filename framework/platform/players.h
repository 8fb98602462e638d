#pragma once

#include "framework/platform/player_folder.h"

namespace Brindlekit {

// The service that knows the player of this computer. He is signed in as soon as somebody asks.
class Players {
public:
    template <class Result>
    using Done = std::function<void(const std::optional<Error>& error, const Result& result)>;
    using Games = std::vector<SavedGame>;
    struct Nothing {};
    virtual ~Players() = default;

    virtual void Authenticate(Done<PlayerFolder::Player> done);
    std::optional<PlayerFolder::Player> player;  // who is signed in

    virtual void Submit(const std::string& board, std::int64_t score, Done<Nothing> done);
    virtual void Boards(Done<std::vector<Board>> done);
    virtual void Save(const std::string& name, const std::string& data, Done<Nothing> done);
    virtual void FetchGames(Done<Games> done);
    virtual void Delete(const std::string& name, Done<Nothing> done);
    virtual void Resolve(const std::string& name, const std::string& data, const Games& conflict, Done<Games> done);

private:
    template <class Result>
    void Do(std::function<Result(const PlayerFolder&)> job, Done<Result> done);
};

}
