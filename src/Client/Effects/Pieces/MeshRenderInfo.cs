namespace KX.Game;

/// <summary>What a renderer is on a figure.</summary>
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

/// <summary>Tells what the renderer beside it is on a figure. One without it can neither be hidden nor lit up nor burned.</summary>
public sealed class MeshRenderInfo : Behaviour
{
    public MeshRType meshType = MeshRType.MainModel;
}
