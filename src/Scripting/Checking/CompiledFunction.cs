using System.Buffers.Binary;
using System.Text;

namespace Scripting.Checking;

/// <summary>A function as Lua compiles it, read from its dumped form.</summary>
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
        int upvalues = reader.Int();
        reader.Skip(upvalues * 3);
        Inner = reader.List(static (ref Reader at) => new CompiledFunction(ref at));

        var steps = reader.List(static (ref Reader at) => (sbyte)at.Byte());
        var marks = new Queue<int>(reader.List(static (ref Reader at) => at.Mark()));
        Lines = Array.ConvertAll(steps, step => line = step == LineStandsElsewhere ? marks.Dequeue() : line + step);

        // Where each local lives, which nobody asks here.
        reader.List(static (ref Reader at) => at.Variable());
        Upvalues = reader.List(static (ref Reader at) => at.Text());
    }

    private delegate T Read<T>(ref Reader reader);

    public Instruction[] Code { get; }

    /// <summary>The line of each instruction.</summary>
    public int[] Lines { get; }

    /// <summary>The texts among the constants; null for the others.</summary>
    public string?[] Constants { get; }

    /// <summary>The names of what it uses of the functions around it. Globals are fields of the one called "_ENV".</summary>
    public string?[] Upvalues { get; }

    public CompiledFunction[] Inner { get; }

    public static CompiledFunction Parse(ReadOnlySpan<byte> dump)
    {
        var reader = new Reader(dump[(HeaderSize + 1)..]);
        return new CompiledFunction(ref reader);
    }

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

        /// <summary>Seven bits a byte, the highest first; the last one is marked.</summary>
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

        public bool Variable()
        {
            Text();
            Int();
            Int();
            return true;
        }

        public T[] List<T>(Read<T> read)
        {
            var list = new T[Int()];
            for (int i = 0; i < list.Length; i++) list[i] = read(ref this);
            return list;
        }
    }
}
