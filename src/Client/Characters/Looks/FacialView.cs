using Engine.Graphics;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>The face that a player has customized: its shape, its colours, its eyes.</summary>
[Exposed]
public class FacialView : EntityView
{
    private const string FaceShader = "RV/Standard/Face";

    private FacialInfo facialInfo = FacialInfo.None;
    private SkinnedMeshRenderer? faceRenderer;
    private Material? face, eyes;

    [Exposed] public override string[] messages => ["CHANGE_FACIAL_INFO"];

    /// <summary>Raised when the face has changed. The materials of head and eyes must then be updated.</summary>
    internal Action? Changed { get; set; }

    public void Initialize(long entityId) => this.entityId = entityId;

    public override void OnMessage(IMessage message)
    {
        if (message.body is not LuaTable body) return;
        message.handled = true;
        SetFacialInfo(body);
    }

    /// <summary>Changes the whole face; null restores that of the model.</summary>
    [Exposed]
    public void SetFacialInfo(LuaTable? data) => Change(data is null ? FacialInfo.None : new FacialInfo(data));

    /// <summary>Copies the face of another character.</summary>
    internal void CopyFrom(FacialView other) => Change(other.facialInfo.Clone());

    /// <summary>Returns the current weight of each blend shape of the head by its name, in percent; null without a head.</summary>
    [Exposed]
    public LuaTable? GetFacialMorphs()
    {
        if (faceRenderer.OrNull()?.Mesh.OrNull() is not { } mesh || Facade.GetManager<LuaManager>().DoString("return {}") is not [LuaTable morphs]) return null;
        for (int i = 0; i < mesh.BlendShapes.Count; i++) morphs.Set(mesh.BlendShapes[i].Name, faceRenderer!.GetBlendShapeWeight(i));
        return morphs;
    }

    /// <summary>Sets the head model, and applies the blend shapes of the current face to it.</summary>
    /// <param name="faceObj">Null when there is none.</param>
    public void SetFace(GameObject? faceObj)
    {
        faceRenderer = faceObj.OrNull()?.GetComponentInChildren<SkinnedMeshRenderer>(includeInactive: true);
        ApplyBlendShapes();
    }

    /// <summary>Removes the customization, as <see cref="SetFacialInfo"/> with null does.</summary>
    public void OnDestroyView() => SetFacialInfo(null);

    protected override void OnDestroy()
    {
        base.OnDestroy();
        facialInfo.Dispose();
        DestroyNow(face);
        DestroyNow(eyes);
    }

    private void Change(FacialInfo info)
    {
        facialInfo.Dispose();
        facialInfo = info;
        ApplyBlendShapes();
        Changed?.Invoke();
    }

    private void ApplyBlendShapes()
    {
        if (faceRenderer.OrNull()?.Mesh.OrNull() is not { } mesh) return;
        for (int i = 0; i < mesh.BlendShapes.Count; i++) faceRenderer!.SetBlendShapeWeight(i, facialInfo.Morphs.GetValueOrDefault(mesh.BlendShapes[i].Name));
    }

    // ---- Materials -------------------------------------------------------------------------------------------

    internal void PaintFace(Renderer renderer)
    {
        if (!facialInfo.IsActive || renderer.SharedMaterial.OrNull() is not { } own || Shader.Find(FaceShader) is not { } shader) return;
        Take(ref face, own);
        face!.Shader = shader;
        facialInfo.Paint(face);
        renderer.SharedMaterial = face;
    }

    internal void PaintEyes(Renderer renderer)
    {
        if (!facialInfo.IsActive || renderer.SharedMaterial.OrNull() is not { } own) return;
        Take(ref eyes, own);
        eyes!.Color = facialInfo.EyeColor;
        renderer.SharedMaterial = eyes;
    }

    private static void Take(ref Material? coat, Material own)
    {
        if (!coat) coat = new Material(own) { Name = own.Name };
        else coat.CopyFrom(own);
    }
}
