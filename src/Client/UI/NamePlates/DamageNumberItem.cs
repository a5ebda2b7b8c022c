using Engine.Animation;
using Engine.UI;
using Engine.UI.Fonts;
using Framework;
using KX.Core;
using Scripting;

namespace KX.Manager;

/// <summary>A damage or healing number above a position in the world, animated by a clip.</summary>
/// <remarks>Scripts reuse the object: its font and scale stay as they are from one <see cref="Play"/> to the next.</remarks>
[Exposed]
public class DamageNumberItem : View, IWorldAnchored
{
    private ClipValue animatedPosition;
    private ClipValue animatedScale;

    [Exposed] public Label? text;

    /// <summary>The transform that the number's animation clip animates.</summary>
    [Exposed] public Transform? animTrans;

    [Exposed] public ClipPlayer? animation;

    [Runtime] public Transform? trans;
    [Runtime] public Vector3 holdPos;

    /// <summary>The offset on the screen from the number's world position, in interface units. Grows when newer numbers push this one away.</summary>
    [Runtime] public Vector3 offset;

    /// <summary>The duration of the number's animation, in seconds.</summary>
    [Runtime] public float time = 1;

    // ---- Adjustments of the clip -----------------------------------------------------------------------------

    [Runtime] public bool adjustActive;
    [Runtime] public float adjustXAmount = 1;
    [Runtime] public float adjustYAmount = 1;
    [Runtime] public float animAdjust = 1;
    [Runtime] public bool adjustScale;
    [Runtime] public float fontScale = 1;

    // ---- Collision with other numbers ------------------------------------------------------------------------

    /// <summary>Whether the number pushes away older ones with the same attacker and target, and is itself pushed away by newer ones.</summary>
    [Runtime] public bool collision;

    [Runtime] public double playStartTime;
    [Runtime] public long sourceId;
    [Runtime] public long targetId;

    [Runtime] public LuaTable? tableInfo;
    [Runtime] public string curFontPath = "";

    public void Init()
    {
        if (!trans) trans = Transform;
        if (!text) text = GetComponentInChildren<Label>();
        if (!animation) animation = GetComponentInChildren<ClipPlayer>();
    }

    /// <summary>
    /// Shows a number with the text, position and settings of a script table. Returns its duration in seconds, or 0 if it isn't shown: without a
    /// table, or behind the camera.
    /// </summary>
    [Exposed]
    public float Play(LuaTable? info)
    {
        if (tableInfo != info) tableInfo?.Dispose();
        tableInfo = info;
        Init();
        if (info is null) return 0;
        holdPos = new Vector3(info.Get("posX", 0f), info.Get("posY", 0f), info.Get("posZ", 0f));
        var toInterface = Facade.GetManager<UIManager>().World2UI;
        if (Vector4.Transform(holdPos, toInterface).W <= 0) return 0;

        offset = info.Get("offset", Vector3.Zero);
        if (text) text!.Text = info.Get("prefix", "") + info.Get("damageStr", "");
        adjustActive = info.Get("adjustActive", false);
        if (adjustActive) (adjustXAmount, adjustYAmount) = (info.Get("adjustXAmount", 1f), info.Get("adjustYAmount", 1f));
        animAdjust = info.Get("animAdjust", 1f);
        if (animation.OrNull()?.DefaultClip.OrNull() is { } clip)
        {
            time = clip.Length;
            // The last call has left the number at the end of the clip. A clip that a script has chosen continues.
            if (animation!.Current is null || animation.Current.Clip == clip) animation.Play();
        }

        StopCollision();
        collision = info.Get("collision", false);
        if (collision)
        {
            (playStartTime, sourceId, targetId) = (Time.RealTime, info.Get("sourceId", 0L), info.Get("targetId", 0L));
            DamageNumberManager.AddItem(this);
        }

        Place(toInterface);
        return time;
    }

    /// <summary>Returns the x position in the interface for a world position, not yet divided by w: see <see cref="UIManager.World2UI"/>.</summary>
    [Exposed] public float GetScreenX(float x, float y, float z) => Vector4.Transform(new Vector3(x, y, z), Facade.GetManager<UIManager>().World2UI).X;

    [Exposed] public void SetScale(float scale) => (fontScale, adjustScale) = (scale, true);

    [Exposed]
    public void SetFont(string? fontPath)
    {
        if (string.IsNullOrEmpty(fontPath) || fontPath == curFontPath || !text) return;
        if (Facade.GetManager<ResourcesManager>().LoadAsset(fontPath).res is not Font font) return;
        text!.Font = font;
        curFontPath = fontPath;
    }

    /// <summary>Releases the script table of the number. Newer numbers no longer push this one away.</summary>
    [Exposed]
    public void ClearItem()
    {
        tableInfo?.Dispose();
        tableInfo = null;
        StopCollision();
    }

    public void Place(in Matrix4x4 toInterface)
    {
        if (!trans) return;
        var at = Vector4.Transform(holdPos, toInterface);
        if (at.W > 0)
        {
            var place = new Vector3(at.X / at.W, at.Y / at.W, 0);
            trans!.LocalPosition = (trans.Parent.OrNull()?.InverseTransformPoint(place) ?? place) + offset;
        }

        if (!animTrans) return;
        var stretch = adjustActive ? new Vector3(adjustXAmount * animAdjust, adjustYAmount, 1) : new Vector3(animAdjust, 1, 1);
        if (stretch != Vector3.One) animTrans!.LocalPosition = animatedPosition.Change(animTrans.LocalPosition, stretch);
        if (adjustScale) animTrans!.LocalScale = animatedScale.Change(animTrans.LocalScale, new Vector3(fontScale));
    }

    protected override void OnEnable() => WorldAnchors.Add(this);

    protected override void OnDisable() => WorldAnchors.Remove(this);

    protected override void OnDestroy()
    {
        ClearItem();
        base.OnDestroy();
    }

    private void StopCollision()
    {
        if (collision) DamageNumberManager.RmItem(this);
        collision = false;
    }

    /// <summary>Scales an animated value. Remembers the value of the clip, so that it isn't scaled twice.</summary>
    private struct ClipValue
    {
        private Vector3 written;
        private Vector3 shown;

        public Vector3 Change(Vector3 now, Vector3 factor)
        {
            if (now != shown) written = now;
            return shown = written * factor;
        }
    }
}
