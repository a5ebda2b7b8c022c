namespace KX.Game;

/// <summary>The part of a character that a renderer shows.</summary>
public enum MeshRType
{
    None = 0,
    MainModel = 1,
    Body = 2,
    Head = 3,
    Arm = 4,
    Leg = 5,
    Foot = 6,
    Wing = 7,
    Weapons = 8,
    EquipEffect = 9,
}

/// <summary>Defines which part of a character its object's renderer shows.</summary>
/// <remarks>
/// Renderers without it, or of type <see cref="MeshRType.None"/>, can't be highlighted or dissolved. On the body, they can't be hidden either.
/// </remarks>
public sealed class MeshRenderInfo : Behaviour
{
    public MeshRType meshType = MeshRType.MainModel;
}
