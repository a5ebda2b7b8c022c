/*
 * Asks the kit for notices and keeps the last answer in a static list. LoadNotices derives the
 * group from the channel, so that a channel "X" gives "XGroup" while Apple gives "GuestGroup", and
 * passes it to LoadNotice. The request returns nothing; the answer arrives later in
 * OnNoticeRetEvent, which refills Notices and then sends a message to announce it.
 */
using KX.Core;
using KX.Manager;
using KX.Utility;
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Fetches the publisher's notices to players, for use by scripts.</summary>
public sealed class VantkitNoticeModule : VantkitModuleBase
{
    private const int China = 156;

    /// <summary>
    /// Notices is static and belongs to no instance, so it is reset here. A static constructor runs
    /// once, which keeps this to a single subscription.
    /// </summary>
    static VantkitNoticeModule() => Facade.Over += static () => Notices = [];

    /// <summary>The publisher's current notices for players.</summary>
    internal static List<VantkitNoticeData> Notices { get; set; } = [];

    /// <summary>
    /// Runs inside the base constructor, so the module listens before anyone can call LoadNotice on
    /// it.
    /// </summary>
    protected override void RegisterLoginObserver() => VantkitNotice.NoticeRetEvent += OnNoticeRetEvent;

    protected override void UnregisterLoginObserver() => VantkitNotice.NoticeRetEvent -= OnNoticeRetEvent;

    /// <summary>Requests the notices for the players of a channel. The answer replaces all <see cref="Notices"/>, even if it contains none.</summary>
    internal void LoadNotices(string channel) =>
        LoadNotice(channel == VantkitChannel.Apple ? "GuestGroup" : $"{channel}Group", $"{WendrelGlobalConf.TreeId}", "zh-CN", China, "");

    public void LoadNotice(string noticeGroup, string partition, string language, int region, string extra)
    {
        GameLog.Log($"VantkitNoticeModule noticeGroup:{noticeGroup}--partition--{partition}");
        // The kit takes language and region before the partition, unlike the parameters of this
        // method. Both partition and language are strings, so the compiler would not notice a
        // swap.
        VantkitNotice.LoadNoticeData(noticeGroup, language, region, partition, extra);
    }

    private void OnNoticeRetEvent(VantkitNoticeRet result)
    {
        GameLog.Log($"VantkitNoticeModule -Count:{Secrets.MaskFields(result.ToJsonString())}");
        Notices.Clear();
        foreach (var notice in result.NoticeInfoList ?? []) Notices.Add(DataOf(notice));
        // Sent only after the list is refilled, so that receivers find the new notices. An answer
        // with a null list is announced too, with Notices empty.
        facade.SendMessageCommand("SDK_VANTKIT_NOTICE_DATA");
    }

    private static VantkitNoticeData DataOf(VantkitNoticeInfo notice) => new()
    {
        noticeID = notice.NoticeId,
        noticeType = notice.NoticeType,
        noticeGroup = notice.NoticeGroup,
        beginTime = notice.BeginTime,
        endTime = notice.EndTime,
        updateTime = notice.UpdateTime,
        order = notice.Order,
        contentType = notice.ContentType,
        language = notice.Language,
        textInfo = new VantkitNoticeTextData
        {
            noticeTitle = notice.TextInfo?.NoticeTitle,
            noticeContent = notice.TextInfo?.NoticeContent,
            noticeRedirectUrl = notice.TextInfo?.NoticeRedirectUrl,
        },
        picUrlList = [.. (notice.PicUrlList ?? []).Select(static picture => new VantkitNoticePictureData
        {
            noticePicUrl = picture.NoticePicUrl,
            noticePicHashcode = picture.NoticePicHashcode,
            noticePicTitle = picture.NoticePicTitle,
            noticePicSize = picture.NoticePicSize,
        })],
        webUrl = notice.WebUrl,
        extraJson = notice.ExtraJson,
    };
}
