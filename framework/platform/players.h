#pragma once

#include "framework/platform/player_folder.h"

namespace Brindlekit {

// The service that knows the player of this computer: whoever owns the folder that he has chosen. Where that lies is
// remembered here, and whose it is. When it is gone, nobody is signed in until it is there again.
class Players {
public:
    template <class Result>
    using Done = std::function<void(const std::optional<Error>& error, const Result& result)>;
    using Games = std::vector<SavedGame>;
    struct Nothing {};
    virtual ~Players() = default;

    // Whoever comes while it runs hears how it ends, too. The player is asked for the place when it is unknown or missing;
    // but only somebody whose button he has pressed may ask.
    virtual void Authenticate(bool mayAsk, Done<PlayerFolder::Player> done);
    void SignOut();                              // the place is forgotten, too
    std::optional<PlayerFolder::Player> player;  // who is signed in
    std::set<std::string> achieved;              // by him, since then
    Text LastPlace() const;                      // none: nobody has chosen one
    std::function<void()> onReturn;              // the place was gone; now it is there again, and he is signed in

    virtual void Submit(const std::string& board, std::int64_t score, Done<Nothing> done);
    virtual void Boards(Done<std::vector<Board>> done);
    virtual void Achieve(const std::string& achievement, Done<Nothing> done);
    virtual void Achievements(Done<std::set<std::string>> done);
    virtual void WriteTexts(const std::map<std::string, std::string>& texts, PlayerFolder::Check isWhole,
                            Done<Nothing> done);
    virtual void Texts(PlayerFolder::Check isWhole, Done<std::map<std::string, std::string>> done);
    virtual void Save(const std::string& name, const std::string& data, Done<Nothing> done);
    virtual void FetchGames(Done<Games> done);
    virtual void Delete(const std::string& name, Done<Nothing> done);
    virtual void Resolve(const std::string& name, const std::string& data, const Games& conflict, Done<Games> done);

private:
    template <class Result>
    void Do(std::function<Result(const PlayerFolder&)> job, Done<Result> done);
    void Enter(const std::string& place, bool isNew);
    void AskForPlace(const Error& why);
    void Leave();
    void WaitForPlace();
    void Answer(const std::optional<Error>& error);

    std::vector<Done<PlayerFolder::Player>> waiting;  // for the sign-in that runs
    bool mayAsk = false, isWaitingForPlace = false;
    std::string place;  // of who is signed in
};

}
