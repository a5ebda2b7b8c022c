namespace KX;

/// <summary>The objects of a roof. They fade out together while this object's collider is between the camera and the hero.</summary>
/// <remarks>The object needs the tag "HideObj" or "NewHideObj", and the layer "Occluder".</remarks>
public sealed class NeedHideObjList : Behaviour
{
    public GameObject?[] hideList = [];
}
