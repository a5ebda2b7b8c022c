using Engine.Rendering;
using KX.Utility;

namespace KX.Game;

/// <summary>Shows a model that is one piece with its own skeleton: creatures, folk, things.</summary>
public class SimpleModelLoader
{
    private const float BurnSeconds = 2;

    private readonly ModelContext figure;
    private readonly ModelSlot<SimpleModelLoadTask> slot;
    private bool isInLoading;
    private bool isCustomVisible = true;

    internal SimpleModelLoader(ModelContext figure)
    {
        this.figure = figure;
        slot = new ModelSlot<SimpleModelLoadTask>(figure, Attach, Paint);
    }

    /// <summary>The model that is shown.</summary>
    public GameObject? GetSimpleObj() => slot.Shown?.modelObj.OrNull();

    public int GetSimpleObjModelId() => slot.Shown?.Model.modelId ?? 0;

    /// <summary>Queues the model, its controller, and the news that its skeleton is there.</summary>
    public void OnModelChanged(ModelDescription model)
    {
        if (slot.Wanted is { } known && model.IsSameModelAs(known.Model))
        {
            known.Model = model;
            if (model.isUI && slot.Shown == known) slot.Repaint();
        }
        else
        {
            slot.Want(new SimpleModelLoadTask(model));
        }

        if (!model.noAnim) figure.AnimatorView.LoadAnimator(model.modelId, model.isItem ? null : model.animatorInfo, model.isItem, flyAnime: false);
        figure.Queue.PushAction(() => figure.SkeletonLoaded?.Invoke());
    }

    /// <summary>What changes stays hidden until the change is over.</summary>
    public void SetLoadingState(bool loading)
    {
        isInLoading = loading;
        slot.Hide(isInLoading || !isCustomVisible);
    }

    public void SetModelVisible(bool visible)
    {
        isCustomVisible = visible;
        slot.Hide(isInLoading || !isCustomVisible);
    }

    public void DestroyAllModel()
    {
        if (slot.Shown is not null) figure.LeaveSkeleton();
        slot.Discard();
    }

    /// <summary>The figure is gone for good.</summary>
    public void OnDestroy()
    {
        DestroyAllModel();
        slot.Dispose();
    }

    private bool Attach(SimpleModelLoadTask model)
    {
        figure.TakeSkeleton(model.modelObj!);
        if (model.Model.isUI) model.modelObj!.Transform.ChangeLayersRecursively(figure.Root.Layer);
        return true;
    }

    // ---- Looks -----------------------------------------------------------------------------------------------

    public void AddOtherMat(string matResPath) => slot.AddOtherMat(matResPath);

    public void RemoveOtherMat(string matResPath) => slot.RemoveOtherMat(matResPath);

    private void Paint(SimpleModelLoadTask model, Renderer renderer) => ModelMaterials.Apply(model.Model, renderer, isOnly: slot.IsOnePiece);

    /// <summary>Lets an effect rise from the model's skin, and from that of the models that follow it.</summary>
    public void RegisterXiFengCiLeiMesh(Xifengci_Lei lei) => lei.RiseFrom(GetSimpleObj);

    /// <summary>Burns a dead creature away, which needs materials of its own for that.</summary>
    public void ShowMonsterDeadEffect()
    {
        if (!figure.MaterialView.needRegisterRenderer) figure.MaterialView.InitShaderView(figure.MaterialView.entityID, needRegister: true);
        figure.MaterialView.PlayDissolve(BurnSeconds, revert: false);
    }
}
