using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Layout;
using Engine.UI.Theming;

namespace KX.Utility;

/// <summary>
/// A number picker in the form of a wheel. The number at the marker is selected; the others shrink and fade with their distance from it.
/// </summary>
[Exposed]
public sealed class UIScrollSelect : Behaviour, IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler, IPointerClickHandler
{
    /// <summary>The speed at which a number snaps to the marker; higher values are faster.</summary>
    private const float SnapSpeed = 18;

    private readonly List<int> numList = [];

    /// <summary>The labels that show the numbers. Stored, so that a copy of the picker reuses them.</summary>
    [Stored] private List<Label> textList = [];

    private int selectIndex;
    private int showNum;

    /// <summary>The height of a label and the space below it.</summary>
    private float itemHeight;

    /// <summary>The heights of the view and of a label for which the labels were last placed. A layout may change both.</summary>
    private (float View, float Label) laidOut;
    private float oldDragPos;

    /// <summary>The distance of the column from its rest position, in interface units. Decreases to 0 by itself.</summary>
    private float restOffset;

    // ---- Elements and appearance -----------------------------------------------------------------------------

    /// <summary>The column of numbers, with a vertical layout group. Its parent limits the visible height.</summary>
    [Exposed] public RectTransform? contentRect;

    /// <summary>The marker of the selected number.</summary>
    [Exposed] public RectTransform? targetRect;

    /// <summary>The template of the labels that show the numbers.</summary>
    [Exposed] public Label? itemText;

    /// <summary>Maps a number's distance from the marker, as a fraction of the visible height, to the reduction of its scale.</summary>
    [Exposed] public AnimationCurve curve_scale = new();
    /// <summary>Maps a number's distance from the marker, as a fraction of the visible height, to the reduction of its opacity.</summary>
    [Exposed] public AnimationCurve curve_color = new();

    /// <summary>The maximum number of labels. They show the selected number and those around it.</summary>
    [Exposed] public int itemNum = 10;

    [Exposed] public Color selectColor = Color.White;
    [Exposed] public Color otherColor = Color.Black;

    private (float View, float Label) Heights => showNum == 0 ? default : (((RectTransform)contentRect!.Parent!).Rect.Height, textList[0].RectTransform.Rect.Height);

    // ---- For scripts -----------------------------------------------------------------------------------------

    /// <summary>Sets the numbers: "start" and every "step" after it, up to "end". Selects the one that is nearest to "curValue".</summary>
    [Exposed]
    public void SetRange(int start, int end, int curValue, int step)
    {
        numList.Clear();
        for (long number = start; number <= end; number += Math.Max(1, step)) numList.Add((int)number);
        selectIndex = numList.Count == 0 ? 0 : numList.IndexOf(numList.MinBy(number => Math.Abs((long)number - curValue)));
        restOffset = 0;
        Fill();
        Show();
    }

    [Exposed] public int GetCurrentValue() => numList.Count == 0 ? 0 : numList[selectIndex];

    // ---- Pointer events --------------------------------------------------------------------------------------

    [Exposed] public void OnBeginDrag(PointerEvent pointer) => oldDragPos = PositionOf(pointer);

    /// <summary>Turns the wheel by one number for each label height that the pointer has moved.</summary>
    [Exposed]
    public void OnDrag(PointerEvent pointer)
    {
        for (float way = PositionOf(pointer) - oldDragPos; MathF.Abs(way) >= itemHeight && itemHeight > 0; way -= MathF.CopySign(itemHeight, way))
        {
            oldDragPos += MathF.CopySign(itemHeight, way);
            Turn(MathF.Sign(way));
        }
    }

    [Exposed] public void OnEndDrag(PointerEvent pointer) => OnDrag(pointer);

    [Exposed] public void OnScroll(PointerEvent pointer) => Turn(-MathF.Sign(pointer.ScrollDelta.Y));

    /// <summary>Moves the clicked number to the marker.</summary>
    void IPointerClickHandler.OnPointerClick(PointerEvent pointer)
    {
        if (itemHeight > 0 && !pointer.IsDragging) Turn((int)MathF.Round((targetRect!.LocalPosition.Y - PositionOf(pointer)) / itemHeight));
    }

    private float PositionOf(PointerEvent pointer) => contentRect!.Parent is RectTransform view && view.TryFindPoint(pointer.Position, out var point) ? point.Y : oldDragPos;

    /// <summary>Moves the selection forwards by this many numbers, or back if negative, and plays a sound. Wraps around at the ends.</summary>
    [Exposed]
    public void Turn(int way)
    {
        if (numList.Count < 2 || way == 0) return;
        // A click beside a short column may wrap around more than once.
        selectIndex = (selectIndex + (way % numList.Count) + numList.Count) % numList.Count;
        restOffset -= way * itemHeight;
        ThemeSounds.Play(SoundRole.Notch);
        Show();
    }

    // ---- Display ---------------------------------------------------------------------------------------------

    protected override void OnFirstFrame()
    {
        if (numList.Count == 0) Fill();
    }

    protected override void OnFrame()
    {
        if (restOffset == 0 && laidOut == Heights) return;
        restOffset = MathF.Abs(restOffset) < 0.5f ? 0 : restOffset * MathF.Exp(-SnapSpeed * Time.UnscaledDeltaTime);
        UpdateLayout();
    }

    /// <summary>Creates the missing labels, and shows one for each number, up to <see cref="itemNum"/>.</summary>
    private void Fill()
    {
        if (!itemText || !contentRect) return;
        for (int i = textList.Count; i < itemNum; i++) textList.Add(GameObject.Instantiate(itemText!, contentRect));
        showNum = Math.Min(itemNum, numList.Count);
        for (int i = 0; i < textList.Count; i++) textList[i].GameObject.SetActive(i < showNum);
        itemText!.GameObject.SetActive(false);
        LayoutSystem.RebuildNow(contentRect);
    }

    private void Show()
    {
        // With an even number of labels, the marker is at the upper one of the two in the middle.
        int first = selectIndex - ((showNum - 1) / 2);
        for (int i = 0; i < showNum; i++) textList[i].Text = $"{numList[(first + i + numList.Count) % numList.Count]}";
        UpdateLayout();
    }

    private void UpdateLayout()
    {
        laidOut = Heights;
        itemHeight = laidOut.Label + (contentRect!.GetComponent<VerticalLayoutGroup>()?.Spacing ?? 0);
        float rest = showNum % 2 == 0 ? -itemHeight / 2 : 0;
        contentRect!.AnchoredPosition = contentRect.AnchoredPosition with { Y = rest + restOffset };
        float marker = targetRect!.LocalPosition.Y;
        for (int i = 0; i < showNum; i++)
        {
            float distance = MathF.Abs(targetRect.Parent!.InverseTransformPoint(textList[i].Transform.Position).Y - marker), fraction = distance / MathF.Max(1, laidOut.View);
            textList[i].Color = distance < itemHeight / 2 ? selectColor : otherColor.WithAlpha(1 - MathF.Abs(curve_color.Evaluate(fraction)));
            textList[i].Transform.LocalScale = new Vector3(1 - MathF.Abs(curve_scale.Evaluate(fraction)));
        }
    }
}
