using Engine.Graphics;

namespace KX.Manager;

// The avatar images of other players.
public partial class TargetResourcesUpdater
{
    private readonly AvatarImages pictures = new();

    /// <summary>Downloads the avatar images of players. The message "SDK_HEAD_PICTURE_SUCCESS" is sent when all available ones are there.</summary>
    [Exposed]
    public void SavaHeadLocalInfo(string[] openIdList, string[] headUrlList) =>
        pictures.Fetch([.. openIdList.Zip(headUrlList, static (id, address) => new ResPersonInfo { openId = id, headUrl = address })]);

    /// <summary>Retries the avatar images that are missing.</summary>
    [Exposed] public void DownHeadPicture() => pictures.Continue();

    [Exposed] public void DownHeadPictueToLocal(ResPersonInfo personInfo, string localPath) => AvatarImages.Save(personInfo, ScriptPath.ToWrite(localPath));

    /// <param name="size">Ignored: an image keeps its own size.</param>
    [Exposed] public Texture2D? LoadOneImage(string openId, int size) => AvatarImages.Load(openId);
}
