using Engine.Rendering;
using KX.Utility;

namespace KX.Game;

/// <summary>Shows a model in one piece with its own skeleton: a creature, an NPC, an object.</summary>
public class SimpleModelLoader
{
    private const float BurnSeconds = 2;

    private readonly ModelContext context;
    private readonly ModelSlot<SimpleModelLoadTask> slot;
    private bool isInLoading;
    private bool isCustomVisible = true;

    internal SimpleModelLoader(ModelContext context)
    {
        this.context = context;
        slot = new ModelSlot<SimpleModelLoadTask>(context, Attach, Paint);
    }

    /// <summary>Returns the object of the current model; null when there is none.</summary>
    public GameObject? GetSimpleObj() => slot.Shown?.modelObj.OrNull();

    public int GetSimpleObjModelId() => slot.Shown?.Model.modelId ?? 0;

    /// <summary>Loads a model and its animator controller in the background. Then calls <see cref="ModelContext.SkeletonLoaded"/>.</summary>
    public void OnModelChanged(ModelDescription model)
    {
        if (slot.Requested is { } known && model.IsSameModelAs(known.Model))
        {
            known.Model = model;
            if (model.isUI && slot.Shown == known) slot.UpdateMaterials();
        }
        else
        {
            slot.Request(new SimpleModelLoadTask(model));
        }

        if (!model.noAnim) context.AnimatorView.LoadAnimator(model.modelId, model.isItem ? null : model.animatorInfo, model.isItem, flyAnime: false);
        context.Queue.PushAction(() => context.SkeletonLoaded?.Invoke());
    }

    /// <summary>Hides the model while it is loading. Afterwards it is visible, unless scripts have hidden it.</summary>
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
        if (slot.Shown is not null) context.UnregisterSkeleton();
        slot.Discard();
    }

    /// <summary>Releases the model and its materials, since the character is destroyed.</summary>
    public void OnDestroy()
    {
        DestroyAllModel();
        slot.Dispose();
    }

    private bool Attach(SimpleModelLoadTask model)
    {
        context.AttachSkeleton(model.modelObj!);
        if (model.Model.isUI) model.modelObj!.Transform.ChangeLayersRecursively(context.Root.Layer);
        return true;
    }

    // ---- Materials -------------------------------------------------------------------------------------------

    public void AddOtherMat(string matResPath) => slot.AddOtherMat(matResPath);

    public void RemoveOtherMat(string matResPath) => slot.RemoveOtherMat(matResPath);

    private void Paint(SimpleModelLoadTask model, Renderer renderer) => ModelMaterials.Apply(model.Model, renderer, isOnly: slot.IsOnePiece);

    /// <summary>Lets an effect emit particles from the mesh of the current model, also after a change of the model.</summary>
    public void RegisterXiFengCiLeiMesh(Xifengci_Lei lei) => lei.EmitFrom(GetSimpleObj);

    /// <summary>Dissolves a defeated creature. If it shares its materials with other entities, it gets its own copies first.</summary>
    public void ShowMonsterDeadEffect()
    {
        if (!context.MaterialView.needRegisterRenderer) context.MaterialView.InitShaderView(context.MaterialView.entityID, needRegister: true);
        context.MaterialView.PlayDissolve(BurnSeconds, revert: false);
    }
}
