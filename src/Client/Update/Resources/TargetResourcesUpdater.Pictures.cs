using Engine.Graphics;

namespace KX.Manager;

// The pictures of other players.
public partial class TargetResourcesUpdater
{
    private readonly AvatarImages pictures = new();

    /// <summary>Fetches the pictures of players. "SDK_HEAD_PICTURE_SUCCESS" tells when all are there that can be had.</summary>
    [Exposed]
    public void SavaHeadLocalInfo(string[] openIdList, string[] headUrlList) =>
        pictures.Fetch([.. openIdList.Zip(headUrlList, static (id, address) => new ResPersonInfo { openId = id, headUrl = address })]);

    /// <summary>Goes on with pictures that did not come.</summary>
    [Exposed] public void DownHeadPicture() => pictures.Continue();

    [Exposed] public void DownHeadPictueToLocal(ResPersonInfo personInfo, string localPath) => AvatarImages.Save(personInfo, ScriptPath.ToWrite(localPath));

    /// <param name="size">Without a meaning any more: a picture has its own size.</param>
    [Exposed] public Texture2D? LoadOneImage(string openId, int size) => AvatarImages.Load(openId);
}
