using Engine.Graphics;
using Engine.Input;
using Engine.Navigation;
using Engine.Rendering;
using KX.Manager;
using KX.Utility;

namespace KX.DevTools;

/// <summary>Creates map images. The Space key saves what a camera sees from above, and logs the position and size of that area.</summary>
[Exposed]
public sealed class mapEditor : Behaviour
{
    private RenderTexture? target;
    private int count;

    /// <summary>The camera that looks down on the terrain.</summary>
    [Stored] public Camera? cropCamera { get; set; }

    /// <summary>Displays the navigation mesh of the scene as the mesh of this object, which is moved to the origin for that.</summary>
    [Exposed]
    public void Test()
    {
        List<Vector3> vertices = [];
        List<int> indices = [];
        NavigationWorld.Triangulate(vertices, indices);
        GameLog.Log($"======={vertices.Count} {indices.Count}");
        var mesh = new Mesh { Name = "Navigation", Vertices = vertices.ToArray() };
        mesh.SetTriangles(indices.ToArray());
        var renderer = GameObject.GetOrAddComponent<MeshRenderer>();
        DestroyNow(renderer.Mesh);
        renderer.Mesh = mesh;
        Transform.SetPositionAndRotation(default, Quaternion.Identity);
    }

    protected override void OnFirstFrame()
    {
        target = new RenderTexture(GraphicsDevice.ScreenWidth, GraphicsDevice.ScreenHeight);
        if (cropCamera) cropCamera.TargetTexture = target;
    }

    protected override void OnFrame()
    {
        if (Keyboard.WasPressed(Key.Space) && cropCamera && target) SaveImage(cropCamera, target);
    }

    protected override void OnDestroy()
    {
        if (cropCamera) cropCamera.TargetTexture = null;
        DestroyNow(target);
    }

    private void SaveImage(Camera camera, RenderTexture seen)
    {
        string file = $"{DebugPanel.debugDir}Map_{++count}_{DateTimeOffset.UtcNow.ToUnixTimeMilliseconds()}.png";
        if (!PictureFiles.Save(PictureFiles.Copy(seen), file)) return;

        Vector3 corner = At(0, 0);
        GameLog.Log(file);
        GameLog.Log($"图片大小{seen.Width}X{seen.Height}");
        GameLog.Log($"左下角位置x:{corner.X}  y:{corner.Z}");
        GameLog.Log($"地图的长宽：{Vector3.Distance(corner, At(1, 0))}  X  {Vector3.Distance(corner, At(0, 1))}");

        Vector3 At(float x, float y) => camera.ViewportToWorldPoint(new Vector3(x, y, camera.Transform.Position.Y));
    }
}
