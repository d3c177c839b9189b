#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include "engine/time/Date.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
struct BannerData {
    int ID = 0;
    int forceShow = 0;
    std::string img;
    std::string title;
    Engine::Date startTime;
    Engine::Date endTime;

    DESCRIBE_CLASS(BannerData, ()) {
        MEMBERS(BannerData, ID, forceShow, img, title)
        d.Member("startTime", &BannerData::startTime, Engine::Hidden);
        d.Member("endTime", &BannerData::endTime, Engine::Hidden);
    }
};

struct NoticeData {
    int ID = 0;
    int forceShow = 0;
    int priority = 0;
    std::string date;
    std::string title;
    std::string content;
    Engine::Date startTime;
    Engine::Date endTime;

    DESCRIBE_CLASS(NoticeData, ()) {
        MEMBERS(NoticeData, ID, forceShow, priority, date, title, content)
        d.Member("startTime", &NoticeData::startTime, Engine::Hidden);
        d.Member("endTime", &NoticeData::endTime, Engine::Hidden);
    }
};

struct SimpleNoticeData {
    std::string title;
    std::string content;
    Engine::Date startTime;
    Engine::Date endTime;

    DESCRIBE(SimpleNoticeData, (), title, content, startTime, endTime)
};

// What the operator publishes, as one JSON document with dates like "2024-05-06 07:08:09".
struct Notice {
    template <class T>
    using List = std::optional<std::vector<std::shared_ptr<T>>>; // nullopt if the document has none

    int bannerLoopTime = 0;
    List<BannerData> banners;
    List<NoticeData> notices;
    List<NoticeData> activity;
    List<NoticeData> news;
    List<SimpleNoticeData> LoginNotice;

    DESCRIBE(Notice, (), bannerLoopTime, banners, notices, activity, news, LoginNotice)
};

// Downloads that document and keeps it for the scripts.
class NoticeHelper : public Engine::Component {
  public:
    Notice notice;

    // Returns the one helper; null before assets can be loaded.
    static Engine::Ref<NoticeHelper> Get();

    // Replaces `notice` and calls back. After a failure, which is logged, it does neither. `bUseLocal` has no effect.
    void GetData(bool bUseLocal, const std::string& url, const Engine::Callback<void()>& callback);
    static Engine::Routine DownLoadData(std::string url, Engine::Callback<void(std::string)> parse);

    Notice::List<BannerData> GetBanners() const { return notice.banners; }

    Notice::List<NoticeData> GetNotices() const { return notice.notices; }

    Notice::List<NoticeData> GetActivity() const { return notice.activity; }

    Notice::List<NoticeData> GetNews() const { return notice.news; }

    Notice::List<SimpleNoticeData> GetLoginNotice() const { return notice.LoginNotice; }

    int GetBannerLoopTime() const { return notice.bannerLoopTime; }

    // Return the wall clocks of the server and of the device.
    static Engine::Date GetServerTime();

    static Engine::Date GetClientTime() { return Engine::Date::Local(); }

    DESCRIBE(NoticeHelper, (Engine::Component), notice, Get, GetData, DownLoadData, GetBanners, GetNotices, GetActivity,
             GetNews, GetLoginNotice, GetBannerLoopTime, GetServerTime, GetClientTime)
};
} // namespace Game
