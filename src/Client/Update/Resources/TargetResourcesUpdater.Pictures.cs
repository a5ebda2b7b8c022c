using Engine.Graphics;

namespace KX.Manager;

// Downloads and loads the avatar images of other players.
public partial class TargetResourcesUpdater
{
    private readonly AvatarImages pictures = new();

    /// <summary>
    /// Downloads the avatar images that are not cached yet. Then sends scripts the message "SDK_HEAD_PICTURE_SUCCESS", unless all have failed. The
    /// next call cancels this one.
    /// </summary>
    /// <param name="openIdList">The ids of the players.</param>
    /// <param name="headUrlList">The address of the image of each player.</param>
    [Exposed]
    public void SavaHeadLocalInfo(string[] openIdList, string[] headUrlList) =>
        pictures.Fetch([.. openIdList.Zip(headUrlList, static (id, address) => new ResPersonInfo { openId = id, headUrl = address })]);

    /// <summary>Repeats the last <see cref="SavaHeadLocalInfo"/>, to download the images that are still missing.</summary>
    [Exposed] public void DownHeadPicture() => pictures.Continue();

    [Exposed] public void DownHeadPictueToLocal(ResPersonInfo personInfo, string localPath) => AvatarImages.Save(personInfo, ScriptPath.ToWrite(localPath));

    /// <summary>Loads the cached avatar image of a player. Null when there is none.</summary>
    /// <param name="size">Ignored: an image keeps its own size.</param>
    [Exposed] public Texture2D? LoadOneImage(string openId, int size) => AvatarImages.Load(openId);
}
