#pragma once

#include "framework/brindlekit.h"
#include "game/online/online_reply.h"
#include "game/save/saved_value.h"

#include <map>

// The answer to a signed query. Text and time are there only when it is the server's own word.
struct QueryResult {
    enum Code { NoAnswer = -1, Genuine, Refused, WrongSignature, Outdated, Expired, Unknown };

    Code code = NoAnswer;
    std::string text = {}, timestamp = {};
    JsonField data = {};
};

// What is told of an ad.
struct AdEventRecord {
    std::string placement = {}, format = {}, kind = {}, network = {}, unit = {};
    int count = 0;
};

// Tells the report server how the game is used: its starts, each minute, ads. The server gives this installation an id once
// it knows where it comes from. What there is to tell waits in PendingRecordQueue until the server has it, so neither a
// day without network nor a killed game loses any of it. Without an address all of this does nothing, and whoever asks for
// an answer gets none.
class OnlineClient {
public:
    using Record = Brindlekit::Json;
    using Parameters = std::map<std::string, std::string>;  // signed in this order

    void SetUp();

    static bool IsEnabled();
    static void SetEnabled(bool on) { Service<OnlineClient>().enabled = on; }
    static bool HasUserId() { return !Service<OnlineClient>().userId.Value().empty(); }

    // Reports. Each gets the time, by which the server knows it.
    static void Post(const std::string& event, Record record);
    static void ReportEvent(const std::string& name, const std::vector<std::string>& texts);  // five at most
    static void ReportTexts(const std::string& first, const std::string& second,
                            const std::optional<std::string>& third = {});
    static void PostValue(const std::string& adFormat, const std::string& placement, int value);  // was there an ad?
    static void ReportAdShown(const AdEventRecord& ad) { ReportAd("ad_shown", ad); }
    static void ReportAdSuccess(const AdEventRecord& ad) { ReportAd("ad_success", ad); }
    static void ReportAdFailure(const AdEventRecord& ad) { ReportAd("ad_failure", ad); }

    // The server.
    static void OnAttributionReport(const std::string& install);  // where the installation comes from, as JSON
    void Register();                                              // happens by itself
    void Upload();                                                // the oldest records; happens by itself
    static float SecondsUntilUpload();
    static void FetchUserValue(std::function<void(const std::optional<std::string>& value)> done);
    static void SendQuery(const std::string& key, std::function<void(const QueryResult&)> done);
    static const std::string& GetQueryTag() { return Service<OnlineClient>().queryTag; }  // part of each query
    static void SetQueryTag(std::string tag) { Service<OnlineClient>().queryTag = std::move(tag); }

    // MD5 over a text, in which some characters of the application's id hide. The time chooses them.
    static std::string Sign(std::string text, const std::string& timestamp);
    static std::string Sign(const Parameters& parameters);  // their values; one is the time
    static std::string ApplicationId();

    std::map<std::string, OnlineReply> lastReplies;  // by call, for developers

private:
    void Begin();
    void Tick();
    Parameters DescribeInstall() const;
    void OnUploaded(const OnlineReply& reply, int count);
    void ReportFailure(const std::string& call, const OnlineReply& reply);
    static void ReportAd(const std::string& event, const AdEventRecord& ad);
    static Parameters SignedUser();
    static void CheckQueryReply(const OnlineReply& reply, const std::string& timestamp,
                                const std::function<void(const QueryResult&)>& done);

    bool enabled = false, hasBegun = false;
    std::string queryTag, attribution;
    SavedValue<std::string> userId{"report_user"};
    SavedValue<std::int64_t> lastRecord{"report_time"};  // its time

    bool isBusy = false;       // with a registration or an upload
    bool isUploadDue = false;  // without waiting for its time
    bool isSecondTry = false;  // of an upload
    int singles = 0;           // this many records go one by one, since the server has refused them together
    int registrationsLeft = 0;
    float lastHeartbeat = 0, lastUpload = 0, nextRegistration = 0;  // seconds since the start
};
