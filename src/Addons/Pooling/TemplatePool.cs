namespace Addons.Pooling;

/// <summary>The copies of one template that wait to be used again.</summary>
internal sealed class TemplatePool(GameObject template, IDisposable? load, Transform home) : IDisposable
{
    private readonly Stack<GameObject> waiting = [];

    public GameObject Take()
    {
        while (waiting.TryPop(out var copy))
        {
            if (!copy) continue;
            copy.SetActive(true);
            return copy;
        }

        return GameObject.Instantiate(template, home);
    }

    public void PutBack(GameObject copy)
    {
        copy.SetActive(false);
        copy.Transform.SetParent(home, keepWorldPlacement: false);
        waiting.Push(copy);
    }

    public void Dispose()
    {
        foreach (var copy in waiting) EngineObject.Destroy(copy);
        waiting.Clear();
        load?.Dispose();
    }
}
