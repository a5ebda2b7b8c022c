using System.Buffers.Binary;
using System.Text;

namespace Scripting.Checking;

/// <summary>A compiled Lua function, parsed from its bytecode dump.</summary>
internal sealed class CompiledFunction
{
    private const int HeaderSize = 4 + 1 + 1 + 6 + 3 + 8 + 8;
    private const sbyte LineStandsElsewhere = -0x80;

    private CompiledFunction(ref Reader reader)
    {
        reader.Text();
        int line = reader.Int();
        reader.Int();
        reader.Skip(3);

        Code = reader.List(static (ref Reader at) => at.Instruction());
        Constants = reader.List(static (ref Reader at) => at.Constant());
        Captures = reader.List(static (ref Reader at) => at.Capture());
        Inner = reader.List(static (ref Reader at) => new CompiledFunction(ref at));

        var steps = reader.List(static (ref Reader at) => (sbyte)at.Byte());
        var marks = new Queue<int>(reader.List(static (ref Reader at) => at.Mark()));
        Lines = Array.ConvertAll(steps, step => line = step == LineStandsElsewhere ? marks.Dequeue() : line + step);

        Locals = AssignRegisters(reader.List(static (ref Reader at) => at.Variable()));
        reader.List(static (ref Reader at) => at.Text());
    }

    private delegate T Read<T>(ref Reader reader);

    public Instruction[] Code { get; }

    /// <summary>The source line of each instruction.</summary>
    public int[] Lines { get; }

    /// <summary>The string constants; null for constants of other types.</summary>
    public string?[] Constants { get; }

    /// <summary>The variables captured from the enclosing function, by upvalue index.</summary>
    public Capture[] Captures { get; }

    public Local[] Locals { get; }

    public CompiledFunction[] Inner { get; }

    public static CompiledFunction Parse(ReadOnlySpan<byte> dump)
    {
        var reader = new Reader(dump[(HeaderSize + 1)..]);
        return new CompiledFunction(ref reader);
    }

    /// <summary>Whether a local variable is assigned again after its declaration, here or in a function that captures it.</summary>
    public bool IsReassigned(Local local)
    {
        for (int i = local.Start; i < local.End; i++)
        {
            var step = Code[i];
            if (step.SetsA && step.A == local.Register) return true;
            if (step.Operation == Operation.Closure && Inner[step.Wide].SetsCaptured(new Capture(true, local.Register))) return true;
        }

        return false;
    }

    private bool SetsCaptured(Capture captured)
    {
        int upvalue = Array.IndexOf(Captures, captured);
        return upvalue >= 0
            && (Code.Any(step => step.Operation == Operation.SetUpvalue && step.B == upvalue) || Inner.Any(inner => inner.SetsCaptured(new Capture(false, upvalue))));
    }

    /// <summary>Finds the register of each local: Lua assigns the first free one when the local's scope begins.</summary>
    private static Local[] AssignRegisters((int Start, int End)[] variables) =>
        [.. variables.Select((variable, index) => new Local(variables.Take(index).Count(other => other.End > variable.Start), variable.Start, variable.End))];

    private ref struct Reader(ReadOnlySpan<byte> data)
    {
        private ReadOnlySpan<byte> left = data;

        public byte Byte()
        {
            byte value = left[0];
            left = left[1..];
            return value;
        }

        public void Skip(int count) => left = left[count..];

        /// <summary>Reads a variable-length integer: seven bits a byte, the highest first; the last byte has its high bit set.</summary>
        public int Int()
        {
            int value = 0;
            while (true)
            {
                byte part = Byte();
                value = (value << 7) | (part & 0x7F);
                if (part >= 0x80) return value;
            }
        }

        public string? Text()
        {
            int size = Int();
            if (size == 0) return null;
            string text = Encoding.UTF8.GetString(left[..(size - 1)]);
            Skip(size - 1);
            return text;
        }

        public string? Constant()
        {
            switch (Byte())
            {
                case 0x03 or 0x13: Skip(8); return null;
                case 0x04 or 0x14: return Text();
                default: return null;
            }
        }

        public Instruction Instruction()
        {
            uint bits = BinaryPrimitives.ReadUInt32LittleEndian(left);
            Skip(4);
            return new Instruction(bits);
        }

        public int Mark()
        {
            Int();
            return Int();
        }

        public Capture Capture()
        {
            bool isLocal = Byte() != 0;
            int index = Byte();
            Skip(1);
            return new Capture(isLocal, index);
        }

        public (int Start, int End) Variable()
        {
            Text();
            return (Int(), Int());
        }

        public T[] List<T>(Read<T> read)
        {
            var list = new T[Int()];
            for (int i = 0; i < list.Length; i++) list[i] = read(ref this);
            return list;
        }
    }
}

/// <summary>A captured variable: a local of the enclosing function, or an upvalue of that function.</summary>
internal readonly record struct Capture(bool IsLocal, int Index);

/// <summary>A local variable: its register, and the range of instructions in which it is in scope.</summary>
internal readonly record struct Local(int Register, int Start, int End);
