using Engine.Rendering;

namespace KX.Game;

/// <summary>Which part of a figure particles rise from.</summary>
public enum SkinEffShape
{
    smdimport = 0,
    body = 1,
    head = 2,
    hand = 3,
    leg = 4,
    foot = 5,
}

/// <summary>Lets particles rise from the skin of a figure, which gives it the mesh.</summary>
public class Xifengci_Lei : Behaviour
{
    public SkinEffShape skinEffShape;

    public SkinnedMeshRenderer? skinnedMeshRenderer { get; set; }

    public void Dispose() => skinnedMeshRenderer = null;
}
