namespace Scripting.Checking;

/// <summary>The opcodes of Lua that the checker handles.</summary>
internal enum Operation
{
    Move = 0,
    LoadConstant = 3,
    LoadNil = 8,
    GetUpvalue = 9,
    SetUpvalue = 10,
    GetUpvalueField = 11,
    GetByRegister = 12,
    GetField = 14,
    SetUpvalueField = 15,
    SetByRegister = 16,
    SetField = 18,
    NewTable = 19,
    GetMethod = 20,
    FirstOperatorCall = 46,
    LastOperatorCall = 48,
    Close = 54,
    Jump = 56,
    Test = 66,
    LastJump = 67,
    Call = 68,
    FirstReturn = 70,
    LastReturn = 72,
    FirstLoop = 73,
    LastLoop = 77,
    SetList = 78,
    Closure = 79,
    VariableArguments = 80,
    FirstSupplement = 81,
}

internal readonly record struct Instruction(uint Bits)
{
    public Operation Operation => (Operation)(Bits & 0x7F);

    public int A => (int)(Bits >> 7) & 0xFF;

    public int B => (int)(Bits >> 16) & 0xFF;

    public int C => (int)(Bits >> 24);

    /// <summary>Whether the operand C is the index of a constant instead of a register.</summary>
    public bool HasConstant => (Bits & 0x8000) != 0;

    /// <summary>The operand Bx, which spans B and C: the index of a constant or function.</summary>
    public int Wide => (int)(Bits >> 15);

    /// <summary>The operand sJ: the distance of a jump from the next instruction.</summary>
    public int Distance => (int)(Bits >> 7) - 0xFFFFFF;

    /// <summary>Whether the instruction may jump, so that the content of registers is unknown afterwards.</summary>
    public bool MayJump => Operation is >= Operation.Jump and <= Operation.LastJump or >= Operation.FirstLoop and <= Operation.LastLoop;

    /// <summary>Whether the instruction may also assign registers after its operand A. False for loops, which <see cref="MayJump"/> covers.</summary>
    public bool SetsSeveral => Operation is Operation.LoadNil or Operation.GetMethod or Operation.Call or Operation.VariableArguments;

    /// <summary>Whether the instruction is a return statement with a value. The one at the end of each function has none.</summary>
    public bool ReturnsValue => Operation is >= Operation.FirstReturn and <= Operation.LastReturn && B != 1;

    /// <summary>Whether the instruction assigns the register that its operand A names.</summary>
    public bool SetsA => Operation is not (Operation.SetUpvalue
        or >= Operation.SetUpvalueField and <= Operation.SetField
        or >= Operation.FirstOperatorCall and <= Operation.LastOperatorCall
        or >= Operation.Close and <= Operation.Test
        or >= Operation.FirstReturn and <= Operation.LastReturn
        or Operation.SetList
        or >= Operation.FirstSupplement);
}
