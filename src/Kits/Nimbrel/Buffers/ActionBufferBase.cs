namespace Nimbrel;

/// <summary>A record preceded by the number of the requested action, see <see cref="ServiceAction"/>.</summary>
public abstract class ActionBufferBase : CorvaleBufferBase
{
    public int action;

    public override void BeforeEncode(CorvaleBufferWriter writer) => writer.Write(action);

    public override void BeforeDecode(CorvaleBufferReader reader) => reader.Read(ref action);
}
