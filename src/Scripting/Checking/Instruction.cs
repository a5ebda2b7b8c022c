namespace Scripting.Checking;

/// <summary>What the checker knows of Lua's instructions: those that move names about, and those that may jump.</summary>
internal enum Operation
{
    LoadConstant = 3,
    GetUpvalue = 9,
    GetUpvalueField = 11,
    GetByRegister = 12,
    GetField = 14,
    SetUpvalueField = 15,
    SetByRegister = 16,
    SetField = 18,
    GetMethod = 20,
    FirstJump = 56,
    LastJump = 67,
    Call = 68,
    FirstLoop = 73,
    LastLoop = 77,
}

internal readonly record struct Instruction(uint Bits)
{
    public Operation Operation => (Operation)(Bits & 0x7F);

    public int A => (int)(Bits >> 7) & 0xFF;

    public int B => (int)(Bits >> 16) & 0xFF;

    public int C => (int)(Bits >> 24);

    /// <summary>The number of a constant, where B and C together have room for a large one.</summary>
    public int Wide => (int)(Bits >> 15);
}
