namespace Framework;

/// <summary>A record that reads or writes all its fields through one routine, depending on the mode of the archive.</summary>
public interface ISerializable
{
    void Serialize(CSerialize ar);
}
