namespace KX;

/// <summary>Objects of a scene that are to be hidden.</summary>
public sealed class NeedHideObjList : Behaviour
{
    public GameObject?[] hideList = [];
}
