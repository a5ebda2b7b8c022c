using KX.Utility;

namespace Framework;

/// <summary>One sprite of an atlas, as stored in archives. The client itself doesn't use this class.</summary>
public class UISpriteInfo
{
    public string name = "Sprite";

    /// <summary>The sprite's rectangle in the atlas.</summary>
    public Rect outer = new(0, 0, 1, 1);

    /// <summary>The part of <see cref="outer"/> within the sprite's border.</summary>
    public Rect inner = new(0, 0, 1, 1);

    /// <summary>Whether the sprite is rotated by 90° in the atlas.</summary>
    public bool rotated;

    public float paddingLeft;
    public float paddingRight;
    public float paddingTop;
    public float paddingBottom;
    public int m_nNameID;
    public int m_nAtlasID;
    public string m_szAtlasName = "";

    public bool hasPadding => paddingLeft != 0 || paddingRight != 0 || paddingTop != 0 || paddingBottom != 0;

    public UISpriteInfo Clone() => (UISpriteInfo)MemberwiseClone();

    public void Copy(UISpriteInfo src)
    {
        (name, outer, inner, rotated) = (src.name, src.outer, src.inner, src.rotated);
        (paddingLeft, paddingRight, paddingTop, paddingBottom) = (src.paddingLeft, src.paddingRight, src.paddingTop, src.paddingBottom);
        (m_nNameID, m_nAtlasID, m_szAtlasName) = (src.m_nNameID, src.m_nAtlasID, src.m_szAtlasName);
    }

    /// <summary>Reads or writes the fields of the sprite. Archives of version 0 have no ids.</summary>
    public void Serailize(CSerialize ar)
    {
        ar.ReadWriteValue(ref name);
        ar.ReadWriteValue(ref outer);
        ar.ReadWriteValue(ref inner);
        ar.ReadWriteValue(ref rotated);
        ar.ReadWriteValue(ref paddingLeft);
        ar.ReadWriteValue(ref paddingRight);
        ar.ReadWriteValue(ref paddingTop);
        ar.ReadWriteValue(ref paddingBottom);
        ar.ReadWriteValue(ref m_szAtlasName);
        if (ar.GetVersion() <= 0) return;
        ar.ReadWriteValue(ref m_nNameID);
        ar.ReadWriteValue(ref m_nAtlasID);
    }

    /// <summary>Reads or writes the fields of the sprite in a text archive. Archives of version 0 have no ids.</summary>
    public void SerializeToTxt(SerializeText ar)
    {
        ar.ReadWriteValue("name", ref name);
        ar.ReadWriteValue("outer", ref outer);
        ar.ReadWriteValue("inner", ref inner);
        ar.ReadWriteValue("rotated", ref rotated);
        ar.ReadWriteValue("paddingLeft", ref paddingLeft);
        ar.ReadWriteValue("paddingRight", ref paddingRight);
        ar.ReadWriteValue("paddingTop", ref paddingTop);
        ar.ReadWriteValue("paddingBottom", ref paddingBottom);
        ar.ReadWriteValue("AtlasName", ref m_szAtlasName);
        if (ar.GetVersion() <= 0) return;
        ar.ReadWriteValue("NameID", ref m_nNameID);
        ar.ReadWriteValue("AtlasID", ref m_nAtlasID);
    }
}
