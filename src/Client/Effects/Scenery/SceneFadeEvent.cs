using DynamicScene;
using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace Framework;

/// <summary>Fades out objects of the level, such as a roof, while the hero is in the area.</summary>
public class SceneFadeEvent : SceneAreaActionBase
{
    /// <summary>
    /// The alpha of the objects, by the seconds since the hero entered the area, at a <see cref="FadeSpeed"/> of 1. Objects with an alpha of 0 are
    /// inactive. Runs backwards after the hero has left.
    /// </summary>
    public AnimationCurve FadeCurve = AnimationCurve.Linear(0, 1, 1, 0);
    public float FadeSpeed = 1;

    /// <summary>The key of the <see cref="SceneObjectGroup"/> that fades.</summary>
    public string referenceObjectGroupKey = "";

    // The blend factors and the render queue of the materials during the fade.
    public BlendFactor srcBlendMode = BlendFactor.SourceAlpha;
    public BlendFactor dstBlendMode = BlendFactor.OneMinusSourceAlpha;
    public int RenderQueue = MaterialFade.Queue;

    private readonly Dictionary<SceneObject, FadeObject> fadeObjects = [];
    private SceneObjectGroup? objectGroup;
    private float timer;

    /// <summary>The object that has entered the area and fades the group; null or destroyed if there is none.</summary>
    private Transform? objectInArea;

    private float MaxCurveTime => FadeCurve.Keys is [.., var last] ? last.Time : 0;

    public override void OnObjectEnter(Transform t)
    {
        if (!objectGroup) SubscribeToGroup();
        objectInArea = t;
    }

    public override void OnObjectLeave(Transform t) => objectInArea = null;

    protected override void OnFrame()
    {
        float next = Math.Clamp(timer + (Time.DeltaTime * FadeSpeed * (objectInArea ? 1 : -1)), 0, MaxCurveTime);
        if (next == timer) return;
        timer = next;
        foreach (var thing in fadeObjects.Values) thing.Show(FadeCurve.Evaluate(timer));
    }

    protected override void OnDestroy()
    {
        foreach (var thing in fadeObjects.Values) thing.Show(1);
        if (!objectGroup) return;
        objectGroup.onObjectLoaded -= Add;
        objectGroup.onReleaseObject -= OnReleased;
    }

    /// <summary>Finds the <see cref="SceneObjectGroup"/> and fades its objects: the loaded ones at once, the others when they are loaded.</summary>
    private void SubscribeToGroup()
    {
        objectGroup = SceneObjectGroupManager.Instance.OrNull()?.FindGroup(referenceObjectGroupKey);
        if (!objectGroup) return;
        objectGroup.onObjectLoaded += Add;
        objectGroup.onReleaseObject += OnReleased;
        foreach (var thing in objectGroup.sceneObjectList) Add(objectGroup, thing);
    }

    private void Add(SceneObjectGroup group, SceneObject thing)
    {
        if (!thing.LoadPrefab) return;
        var fading = fadeObjects[thing] = new FadeObject(thing.LoadPrefab, this);
        fading.Show(FadeCurve.Evaluate(timer));
    }

    /// <summary>Restores an object when the group releases it, since it may be reused outside of this area.</summary>
    private void OnReleased(SceneObjectGroup group, SceneObject thing)
    {
        if (fadeObjects.Remove(thing, out var fading)) fading.Restore();
    }

    /// <summary>One loaded object that fades, with its materials.</summary>
    private sealed class FadeObject
    {
        private readonly GameObject fadeGo;
        private readonly MaterialFade look;

        public FadeObject(GameObject fadeGo, SceneFadeEvent fade)
        {
            this.fadeGo = fadeGo;
            var renderers = new List<Renderer>();
            fadeGo.GetComponentsInChildren(renderers);
            look = new MaterialFade(renderers, fade.srcBlendMode, fade.dstBlendMode, fade.RenderQueue);
        }

        public void Restore() => look.SetOpacity(1);

        public void Show(float alpha)
        {
            if (!fadeGo) return;
            look.SetOpacity(alpha);
            fadeGo.SetActive(alpha > 0);
        }
    }
}
