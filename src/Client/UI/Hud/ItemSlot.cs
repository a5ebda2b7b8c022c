using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using Scripting;

namespace Velmora.Panel;

/// <summary>A quick slot for a consumable item. Shows the longer of two cooldowns: that of the item and that of its group.</summary>
[Exposed]
public class ItemSlot : View
{
    private Image? mask;
    private Label? cdTime;
    private UIButton? btn;
    private int groupId;
    private int itemId;
    private bool autoState = true;

    /// <summary>The server time at which the cooldown ends, in milliseconds.</summary>
    private long cooldownEnd;

    /// <summary>The total duration of the cooldown in milliseconds.</summary>
    private long cooldownLength;
    private long shownSeconds = -1;

    /// <summary>Whether the slot shows cooldowns.</summary>
    [Exposed] public bool enableCD;

    /// <summary>Whether a cooldown is shown. Stored: a copy made during the cooldown must enable its button again.</summary>
    [Exposed, Stored] public bool showCD { get; set; }

    [Exposed] public override string[] messages => ["ITEM_CD_UPDATED"];

    /// <summary>Assigns the item and its group, without a cooldown.</summary>
    /// <param name="autoState">Whether the slot disables its button during a cooldown.</param>
    [Exposed]
    public void InitItemInfo(int groupId, int itemId, bool autoState)
    {
        // Enables the button again that the slot has disabled: from now on, the scripts may control it.
        if (showCD) Clear();
        (this.groupId, this.itemId, this.autoState, cooldownEnd) = (groupId, itemId, autoState, 0);
    }

    /// <summary>
    /// Updates the cooldown from an "ITEM_CD_UPDATED" message. Ignores messages for other item groups, and cooldowns that end before the current one.
    /// </summary>
    [Exposed]
    public void UpdateNtAndCD(LuaTable body)
    {
        if (body.Get("groupId", 0) != groupId) return;
        long end = body.Get("groupNt", 0L), length = body.Get("groupCD", 0L);
        if (body.Get("itemId", 0) == itemId) (end, length) = (Math.Max(end, body.Get("itemNt", 0L)), Math.Max(length, body.Get("itemCD", 0L)));
        if (cooldownEnd >= end) return;
        (cooldownEnd, cooldownLength) = (end, length);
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
        long left = enableCD ? cooldownEnd - (long)(ServerClock.Now * 1000) : 0;
        if (left > 0) Show(left);
        else if (showCD) Clear();
    }

    private void Show(long left)
    {
        if (mask && mask!.Type == ImageType.Filled) mask.FillAmount = cooldownLength > 0 ? (float)left / cooldownLength : 0;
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
