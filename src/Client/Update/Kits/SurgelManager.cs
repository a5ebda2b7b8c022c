using KX.Utility;

namespace KX.Manager;

/// <summary>The publisher's update kit, as the start drives it. This build has none.</summary>
public class SurgelManager
{
    public static SurgelManager Instance { get; } = new();

    public void SetProgressValueCallBack(Action<int, int, string> callback)
    {
    }

    public void SetShowUpdateChoicesCallBack(Action callback)
    {
    }

    public void SetConfigUpdateSuccessCallBack(Action callback)
    {
    }

    public void SetSurgelAllUpdateSuccessCallBack(Action callback)
    {
    }

    /// <summary>Nothing would come of waiting for a kit that isn't there, so the start ends here.</summary>
    public void SurgelDoUpdate() =>
        throw new NotSupportedException("This build has no update kit. It updates by itself when surgel.txt is not among its files.");

    public void SurgelDoGrayAppUpdate()
    {
    }

    public void SurgelUpdate()
    {
    }

    public void UpdateChoose(bool bUpdate)
    {
    }
}
