namespace Framework;

/// <summary>A record that reads and writes all its fields through one routine.</summary>
public interface ISerializable
{
    void Serialize(CSerialize ar);
}
