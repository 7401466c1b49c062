// The feed: what the wrestlers post, and what the others say to that.

#include "core/events/GlobalEvent.h"
#include "core/text/FillText.h"
#include "core/util/Strings.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/RewardEvents.h"
#include "net/api/MessageHandlers.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/StoryRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/CurrencyManager.h"
#include "profile/PlayerInfoScript.h"
#include "profile/rules/CountdownTexts.h"
#include "resources/loading/ShowPicture.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/compendium/SampleCompendium.h"
#include "story/compendium/tables/FeedData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

PostInfo* FindEventOf(const FeedData& post) {
    return GRCompendiumData::Current().FindEvent(post.EventID);
}

bool IsLikeable(const FeedData& post) {
    const PostInfo* event = FindEventOf(post);
    return event && std::ranges::count(event->likeables, post.PostID) > 0;
}

/// The server knows that the player likes the post, from now or from earlier.
void MarkLiked(const std::string& postId) {
    for (PostInfo& event : GRCompendiumData::Current().EventFeedList) std::erase(event.likeables, postId);
    PlayerInfoScript::SaveGR();
}

OpOf<LikeSocialPostRequest> MakeLikeOp(const std::string& postId) {
    const auto op = MakeOp(LikeSocialPostRequest{postId}, [postId](const RequestOp<LikeSocialPostRequest>& answered) {
        const bool wasLiked = answered.errorCode == ErrorCode::AlreadyLiked;
        if (answered.succeeded || wasLiked) MarkLiked(postId);
        // The reply to an earlier like was lost, and with it the news of its heart.
        if (wasLiked) CurrencyManager::RefreshCurrency();
        if (answered.errorCode < 0 && !wasLiked) YKMultiplayer::ShowRefusal(answered.errorCode);
    });
    op->tellsRefusal = op->offersRetry = false;
    return op;
}

struct FeedPost {
    const FeedData* post = nullptr;
    bool isNew = false;
};

class PostController : public Component {
public:
    const FeedData* post = nullptr;
    Ref<Image> like;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, authorIcon, author, time, text, photos, photoFrames, newTag, likeButton, like, liked, likes,
               likeTween);
        ACTIONS(f, OnClickPhoto);
    }

    void Show(const FeedPost& item) {
        post = item.post;
        ShowPicture(post->AuthorIcon, authorIcon);
        author->SetTemplateText(post->Author);
        time->SetText(CountdownTexts::BuildTimeAgoString(FindEventOf(*post)->GetTime()));
        text->SetTemplateText(post->Text);
        for (size_t i = 0; i < photos.size(); ++i) {
            const bool hasPhoto = i < post->Images.size();
            photoFrames[i]->SetActive(hasPhoto);
            if (hasPhoto) ShowPicture(post->Images[i], photos[i]);
        }
        newTag->SetActive(item.isNew);
        ShowLikes(post->Likeable && !IsLikeable(*post));
    }

    void ShowLiked() {
        ShowLikes(true);
        likeTween->Play();
    }

private:
    void ShowLikes(bool isLiked) {
        likeButton->GetObject().SetActive(post->Likeable);
        likeButton->SetInteractable(!isLiked);
        liked->SetActive(isLiked);
        const char* several = post->Likes == 1 ? "!!FEED_ONE_LIKE" : "!!FEED_LIKES";
        const char* severalMore = post->Likes == 0 ? "!!FEED_YOU_LIKE" : "!!FEED_YOU_AND_OTHERS_LIKE";
        likes->SetText(FillText(isLiked ? severalMore : several, {post->Likes}));
    }

    void OnClickPhoto(int index) {
        UIManager::Instance()->QueuePush("frontEnd_compendium_photos_photo_popup",
                                         ScreenInfo().Add("pFilename", post->Images.at(index)));
    }

    Ref<Image> authorIcon;
    std::vector<Ref<Image>> photos;
    std::vector<Ref<SceneObject>> photoFrames;
    Ref<Label> author, time, text, likes;
    Ref<SceneObject> newTag, liked;
    Ref<Button> likeButton;
    Ref<UITweenController> likeTween;
};

/// What somebody answers to the post above.
class PostReply : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, authorIcon, author, text);
    }

    void Show(const FeedData* reply) {
        ShowPicture(reply->AuthorIcon, authorIcon);
        author->SetTemplateText(reply->Author);
        text->SetTemplateText(reply->Text);
    }

private:
    Ref<Image> authorIcon;
    Ref<Label> author, text;
};

/// Tells that the player has finished a task. Entries of the type "task" in his feed look like this.
class TaskNotice : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, time);
    }

    void Show(const PostInfo& entry) { time->SetText(CountdownTexts::BuildTimeAgoString(entry.GetTime())); }

private:
    Ref<Label> time;
};

/// The posts of the latest events, the newest first.
class FeedController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickLike);
    }

    void Setup() override {
        GRCompendiumData& book = GRCompendiumData::Current();
        list->Clear();
        int left = maxEvents;
        for (auto event = book.EventFeedList.rbegin(); event != book.EventFeedList.rend() && left > 0; ++event, --left)
            ShowEvent(*event, std::ranges::count(book.NewFeedIdList, event->id) > 0);
        if (!std::exchange(book.NewFeedIdList, {}).empty()) PlayerInfoScript::SaveGR();
        GlobalEvent::Invoke("CHECK_BADGES");
        Neighbour<ITutorial>().TipEvent("CompendiumFeed", 0);
    }

private:
    static constexpr int maxEvents = 10;

    void ShowEvent(const PostInfo& event, bool isNew) {
        if (ToLower(event.type) == "task") return list->Add<TaskNotice>(std::vector{event}, &TaskNotice::Show);
        const std::vector<const FeedData*> rows = FeedDataManager::Instance().GetEvent(event.id);
        for (const FeedData* post : rows) {
            if (post->IsReply) continue;
            list->Add<PostController>(std::vector{FeedPost{post, isNew}}, &PostController::Show);
            list->Add<PostReply>(FindReplies(rows, *post), &PostReply::Show);
        }
    }

    /// A reply that names no post belongs to the one above it.
    static std::vector<const FeedData*> FindReplies(const std::vector<const FeedData*>& rows, const FeedData& post) {
        std::vector<const FeedData*> replies;
        const FeedData* above = nullptr;
        for (const FeedData* row : rows) {
            if (!row->IsReply) above = row;
            const bool isMeant = row->ParentPostID.empty() ? above == &post : row->ParentPostID == post.PostID;
            if (row->IsReply && isMeant) replies.push_back(row);
        }
        return replies;
    }

    Routine OnClickLike(Ref<PostController> tile) {
        const FeedData* post = tile->post;
        const Vec3 from = tile->like->GetTransform().GetPosition();
        tile->ShowLiked();
        Analytics::TrackSocialLike(post->EventID, post->PostID);
        const auto op = MakeLikeOp(post->PostID);
        co_await op->Send();
        const Ref<TopMenuController> topBar = TopMenuController::Instance();
        if (op->succeeded && topBar) topBar->GetHeartTweenStart(from);
        // It is likeable again if the server has not heard of it.
        list->Refresh();
    }

    Ref<TileList> list;
};

void FillPostSample(PostController& tile) {
    MakeCompendiumSample();
    const std::string& eventId = GRCompendiumData::Current().EventFeedList.at(0).id;
    tile.Show({FeedDataManager::Instance().GetEvent(eventId).at(0), true});
}

void FillReplySample(PostReply& tile) {
    MakeCompendiumSample();
    tile.Show(FeedDataManager::Instance().Find([](const FeedData& post) { return post.IsReply; }));
}

void FillNoticeSample(TaskNotice& tile) {
    MakeCompendiumSample();
    tile.Show(GRCompendiumData::Current().EventFeedList.front());
}

}  // namespace

SCREEN("compendium_task_notice", TaskNotice, FillNoticeSample);
SCREEN("compendium_post", PostController, FillPostSample);
SCREEN("compendium_post_reply", PostReply, FillReplySample);
SCREEN("frontEnd_compendium_feed", FeedController, MakeCompendiumSample);
