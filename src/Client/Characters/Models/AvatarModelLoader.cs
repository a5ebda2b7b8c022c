namespace KX.Game;

/// <summary>Shows people, who are put together from parts on one skeleton.</summary>
public class AvatarModelLoader(Figure figure)
{
    internal Figure Figure { get; } = figure;

    /// <summary>Queues the skeleton, its parts, their controller, and the news that the skeleton is there.</summary>
    public void OnModelChanged(ModelDescription model)
    {
    }

    public void SetLoadingState(bool loading)
    {
    }

    public void SetModelVisible(bool visible)
    {
    }

    public void DestroyAllModel()
    {
    }

    /// <summary>The object of a part: "head", "body", "arm", "leg", "foot".</summary>
    public GameObject? GetModelObj(string key) => null;

    public void BindFacialView(FacialView view)
    {
    }

    public void BindFacialTouch(FacialTouch picker)
    {
    }

    public void SetEyeballRandomMove(bool active)
    {
    }

    public void ShowUnionIdentification()
    {
    }

    public void DestryUnionModel()
    {
    }

    /// <param name="avatarModelPartType">1 body, 2 head, 3 arm, 4 leg, 5 foot.</param>
    public void AddOtherMat(string matResPath, int avatarModelPartType)
    {
    }

    public void RemoveOtherMat(string matResPath, int avatarModelPartType)
    {
    }

    public void RegisterXiFengCiLeiMesh(Xifengci_Lei lei)
    {
    }
}
