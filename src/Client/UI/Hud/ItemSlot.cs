using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using Scripting;

namespace Velmora.Panel;

/// <summary>A thing at hand that can be used up. It waits for itself, and for others of its group.</summary>
[Exposed]
public class ItemSlot : View
{
    private Image? mask;
    private Label? cdTime;
    private UIButton? btn;
    private int groupId;
    private int itemId;
    private bool autoState = true;

    /// <summary>Milliseconds of the server's time at which it can be used again, and how long it has to wait in all.</summary>
    private long itemNt;

    private long itemCD;
    private long shownSeconds = -1;

    /// <summary>It shows how long it has to wait.</summary>
    [Exposed] public bool enableCD;

    /// <summary>It waits. A copy begins without, and sets its button free again.</summary>
    [Exposed, Stored] public bool showCD { get; set; }

    [Exposed] public override string[] messages => ["ITEM_CD_UPDATED"];

    /// <param name="autoState">The slot switches its button off while it waits.</param>
    [Exposed]
    public void InitItemInfo(int groupId, int itemId, bool autoState)
    {
        // The button that it has switched off is free again, whoever sees to it from now on.
        if (showCD) Clear();
        (this.groupId, this.itemId, this.autoState, itemNt) = (groupId, itemId, autoState, 0);
    }

    /// <summary>Hears how long a thing has to wait. A wait only grows.</summary>
    [Exposed]
    public void UpdateNtAndCD(LuaTable body)
    {
        if (body.Get("groupId", 0) != groupId) return;
        long end = body.Get("groupNt", 0L), length = body.Get("groupCD", 0L);
        if (body.Get("itemId", 0) == itemId) (end, length) = (Math.Max(end, body.Get("itemNt", 0L)), Math.Max(length, body.Get("itemCD", 0L)));
        if (itemNt >= end) return;
        (itemNt, itemCD) = (end, length);
        OnFrame();
    }

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        if (message.body is LuaTable body) UpdateNtAndCD(body);
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        mask = Transform.Find("Mask").OrNull()?.GetComponent<Image>();
        cdTime = Transform.Find("CDTime").OrNull()?.GetComponent<Label>();
        btn = GetComponentInChildren<UIButton>();
        if (enableCD) Clear();
    }

    protected override void OnFrame()
    {
        long left = enableCD ? itemNt - (long)(ServerClock.Now * 1000) : 0;
        if (left > 0) Show(left);
        else if (showCD) Clear();
    }

    private void Show(long left)
    {
        if (mask && mask!.Type == ImageType.Filled) mask.FillAmount = itemCD > 0 ? (float)left / itemCD : 0;
        long seconds = (long)MathF.Round(left / 1000f);
        if (seconds != shownSeconds) cdTime.OrNull()?.Write($"{seconds}");
        shownSeconds = seconds;
        if (!showCD) SetUsable(false);
        showCD = true;
    }

    private void Clear()
    {
        if (mask && mask!.Type == ImageType.Filled) mask.FillAmount = 0;
        if (cdTime) cdTime!.Text = "";
        shownSeconds = -1;
        if (showCD) SetUsable(true);
        showCD = false;
    }

    private void SetUsable(bool isUsable)
    {
        if (autoState && btn) btn!.Interactable = isUsable;
    }
}
