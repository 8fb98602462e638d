#include "framework/platform/players.h"
#include "framework/core/kit.h"
#include "framework/platform/sign_in.h"
#include "framework/toolkit.h"
#include "framework/tools_manager.h"

#include <system_error>

namespace Brindlekit {

static double Time() { return std::chrono::duration<double>(now().time_since_epoch()).count(); }
static Json LowerIsBetter() { return TheKit().settings.value("lowerIsBetter", Json::array()); }

// Beside the game, since a disk may sleep.
template <class Result>
void Players::Do(std::function<Result(const PlayerFolder&)> job, Done<Result> done) {
    const PlayerFolder folder(TheKit().options.folder + "/player", TheKit().defaults.GetId("ComputerID"),
                              Unitls::getUserPhoneName());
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

void Players::Authenticate(Done<PlayerFolder::Player> done) {
    Do<PlayerFolder::Player>([name = NameOfUser()](const PlayerFolder& folder) { return folder.Open(name); },
                             [this, done](const std::optional<Error>& error, const PlayerFolder::Player& who) {
                                 if (!error) player = who;
                                 done(error, who);
                             });
}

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
