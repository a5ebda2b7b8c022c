namespace KX;

/// <summary>The objects of a roof, which fade out together while the collider of this object is between camera and hero.</summary>
public sealed class NeedHideObjList : Behaviour
{
    public GameObject?[] hideList = [];
}
