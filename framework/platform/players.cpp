#include "framework/platform/players.h"
#include "framework/core/kit.h"
#include "framework/platform/places.h"
#include "framework/platform/sign_in.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"

#include <system_error>

namespace Brindlekit {

static constexpr auto placeKey = "PlayerFolder", ownerKey = "PlayerFolderOwner";

static double Time() { return std::chrono::duration<double>(now().time_since_epoch()).count(); }
static Json LowerIsBetter() { return TheKit().settings.value("lowerIsBetter", Json::array()); }

// Beside the game, since a disk may sleep.
template <class Result>
static void DoBeside(const std::string& place, std::function<Result(const PlayerFolder&)> job,
                     Players::Done<Result> done) {
    const PlayerFolder folder(place, TheKit().defaults.GetId("ComputerID"), Unitls::getUserPhoneName());
    TheKit().beside.Do([=]() -> std::function<void()> {
        try {
            return [=, result = job(folder)] { done({}, result); };
        } catch (const std::system_error& error) {
            return [=, failure = Error{"GKErrorDomain", error.code().value(), error.what()}] { done(failure, {}); };
        } catch (const std::exception& error) {
            return [=, failure = Error{"GKErrorDomain", 1, error.what()}] { done(failure, {}); };
        }
    });
}

template <class Result>
void Players::Do(std::function<Result(const PlayerFolder&)> job, Done<Result> done) {
    const auto ifThere = [job, isSignedIn = player.has_value(),
                          owner = TheKit().defaults.GetText(ownerKey)](const PlayerFolder& folder) {
        if (!isSignedIn) throw std::runtime_error("nobody is signed in");
        folder.Open(owner);
        return job(folder);
    };
    DoBeside<Result>(place, ifThere, [this, done](const std::optional<Error>& error, const Result& result) {
        if (error && error->code == ENOENT) {
            Leave();
            WaitForPlace();
        }
        done(error, result);
    });
}

// Signing in.
void Players::Authenticate(bool ask, Done<PlayerFolder::Player> done) {
    mayAsk |= ask;
    waiting.push_back(std::move(done));
    if (waiting.size() > 1) return;
    if (const Text last = TheKit().defaults.GetText(placeKey)) Enter(*last, false);
    else AskForPlace({"GKErrorDomain", 2, "no place has been chosen"});
}

void Players::Enter(const std::string& where, bool isNew) {
    const Text owner = isNew ? Text() : TheKit().defaults.GetText(ownerKey);
    const auto enter = [name = NameOfUser(), isNew, owner](const PlayerFolder& folder) {
        if (isNew) folder.Make(name);
        return folder.Open(owner);
    };
    const auto entered = [=, this](const std::optional<Error>& error, const PlayerFolder::Player& who) {
        if (waiting.empty()) return;  // he has signed out meanwhile
        if (error) return AskForPlace(*error);
        TheKit().defaults.Set(placeKey, where);
        TheKit().defaults.Set(ownerKey, who.id);
        TheKit().defaults.Write();
        place = where;
        player = who;
        achieved.clear();
        Answer({});
    };
    DoBeside<PlayerFolder::Player>(where, enter, entered);
}

void Players::Leave() {
    player.reset();
    place.clear();
}

// A network share may be away for a moment, and a USB stick may come late.
void Players::WaitForPlace() {
    static constexpr double pause = 5;  // seconds
    if (!LastPlace() || std::exchange(isWaitingForPlace, true)) return;
    TheKit().timers.After(pause, [this] {
        isWaitingForPlace = false;
        if (player || !LastPlace()) return;
        Authenticate(false, [this](const std::optional<Error>& error, auto) {
            if (!error && onReturn) onReturn();
        });
    });
}

Text Players::LastPlace() const { return TheKit().defaults.GetText(placeKey); }

void Players::SignOut() {
    Leave();
    TheKit().defaults.Set(placeKey, nullptr);
    TheKit().defaults.Set(ownerKey, nullptr);
    Answer(Error{"GKErrorDomain", 2, "the player has signed out"});
}

void Players::AskForPlace(const Error& why) {
    if (!std::exchange(mayAsk, false)) return Answer(why);
    const bool isLastMissing = TheKit().defaults.GetText(placeKey).has_value();
    const auto answered = Once([=, this](const Text& path) {
        if (path) Enter(*path, true);
        else Answer(why);
    });
    TheKit().beside.Do([=, places = Shared<Places>(), name = TheKit().options.name]() -> std::function<void()> {
        return [=, found = places.Find(name)] {
            Unitls::getRootViewController()->ChoosePlace(found, isLastMissing, answered);
        };
    });
}

void Players::Answer(const std::optional<Error>& error) {
    mayAsk = false;
    if (error) WaitForPlace();
    const auto who = error ? PlayerFolder::Player() : *player;  // the first to hear it may sign him out
    for (const auto& done : std::exchange(waiting, {})) done(error, who);
}

// What he has.
void Players::Submit(const std::string& board, std::int64_t score, Done<Nothing> done) {
    Do<Nothing>(
        [=, day = dw_formatYMD(now()), lower = LowerIsBetter()](const PlayerFolder& folder) {
            folder.Submit(board, score, day, lower);
            return Nothing();
        },
        done);
}

void Players::Boards(Done<std::vector<Board>> done) {
    Do<std::vector<Board>>(
        [today = dw_formatYMD(now()), weekAgo = dw_formatYMD(dw_dateAfterDay(now(), -7)),
         lower = LowerIsBetter()](const PlayerFolder& folder) { return folder.Boards(today, weekAgo, lower); },
        done);
}

void Players::Achieve(const std::string& achievement, Done<Nothing> done) {
    if (achieved.contains(achievement)) return done({}, {});  // a game may say so with each further monster
    const auto achieve = [=, time = Time()](const PlayerFolder& folder) {
        folder.Achieve(achievement, time);
        return Nothing();
    };
    Do<Nothing>(achieve, [=, this](const std::optional<Error>& error, auto) {
        if (!error) achieved.insert(achievement);
        done(error, {});
    });
}

void Players::Achievements(Done<std::set<std::string>> done) {
    Do<std::set<std::string>>([](const PlayerFolder& folder) { return folder.Achievements(); }, done);
}

void Players::WriteTexts(const std::map<std::string, std::string>& texts, PlayerFolder::Check isWhole,
                         Done<Nothing> done) {
    Do<Nothing>(
        [=, time = Time()](const PlayerFolder& folder) {
            for (const auto& [key, text] : texts) folder.WriteText(key, text, time, isWhole);
            return Nothing();
        },
        done);
}

void Players::Texts(PlayerFolder::Check isWhole, Done<std::map<std::string, std::string>> done) {
    Do<std::map<std::string, std::string>>([=](const PlayerFolder& folder) { return folder.Texts(isWhole); }, done);
}

void Players::Save(const std::string& name, const std::string& data, Done<Nothing> done) {
    Do<Nothing>(
        [=, time = Time()](const PlayerFolder& folder) {
            folder.Save(name, data, time);
            return Nothing();
        },
        done);
}

void Players::FetchGames(Done<Games> done) {
    Do<Games>([](const PlayerFolder& folder) { return folder.Games(); }, done);
}

void Players::Delete(const std::string& name, Done<Nothing> done) {
    Do<Nothing>(
        [=, time = Time()](const PlayerFolder& folder) {
            folder.Replace(name, {}, time, folder.Games());
            return Nothing();
        },
        done);
}

void Players::Resolve(const std::string& name, const std::string& data, const Games& conflict, Done<Games> done) {
    Do<Games>(
        [=, time = Time()](const PlayerFolder& folder) {
            folder.Replace(name, data, time, conflict);
            return folder.Games();
        },
        done);
}

}
