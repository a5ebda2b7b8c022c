namespace Nimbrel;

/// <summary>A record that says first what is to be done with it.</summary>
public abstract class ActionBufferBase : CorvaleBufferBase
{
    public int action;

    public override void BeforeEncode(CorvaleBufferWriter writer) => writer.Write(action);

    public override void BeforeDecode(CorvaleBufferReader reader) => reader.Read(ref action);
}
