using System.Reflection;

namespace Nimbrel;

/// <summary>Registers the objects that the cloud kit can call back, and updates those with
/// <see cref="CorvaleObject.AcceptUpdate"/> every frame.</summary>
public sealed class CorvaleObjectManager : Behaviour
{
    private const BindingFlags AnyMethod = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    // The registered objects by their ids. Static, so that they stay registered when the component is destroyed.
    private static readonly Dictionary<ulong, CorvaleObject> objects = [];
    private static readonly List<CorvaleObject> updated = [];
    private static CorvaleObjectManager? instance;

    public static CorvaleObjectManager Instance
    {
        get
        {
            if (instance) return instance!;
            var host = new GameObject(nameof(CorvaleObjectManager));
            GameObject.KeepAcrossScenes(host);
            instance = host.AddComponent<CorvaleObjectManager>();
            Nimbrel.Library.setCorvaleSendCallback(Receive);
            return instance;
        }
    }

    public void Add(CorvaleObject one)
    {
        if (!objects.TryAdd(one.ObjectId, one)) return;
        if (one.AcceptUpdate) updated.Add(one);
        Nimbrel.Library.addPlatformObject(one.ObjectId, one.GetType().Name);
    }

    public void Remove(CorvaleObject one)
    {
        if (!objects.Remove(one.ObjectId)) return;
        updated.Remove(one);
        Nimbrel.Library.removePlatformObject(one.ObjectId);
    }

    /// <summary>
    /// Calls a method of an object, found by its name and the types of the arguments. Ignores unknown objects and methods, and objects that
    /// are not <see cref="CorvaleObject.Reflectible"/>.
    /// </summary>
    private static void Receive(ulong id, string method, object[] arguments)
    {
        if (!objects.TryGetValue(id, out var one) || !one.Reflectible) return;
        var found = one.GetType().GetMethod(method, AnyMethod, Array.ConvertAll(arguments, static argument => argument.GetType()));
        try
        {
            found?.Invoke(one, BindingFlags.DoNotWrapExceptions, null, arguments, null);
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
        }
    }

    protected override void OnFrame()
    {
        for (int i = updated.Count - 1; i >= 0; i--)
        {
            var one = updated[i];
            one.Update(Time.DeltaTime);
            if (one.Removable) Remove(one);
        }
    }

    protected override void OnAppPause(bool paused)
    {
        foreach (var one in objects.Values) one.OnApplicationPause(paused);
    }

    protected override void OnAppQuit() => Nimbrel.Library.nimbrel_quit();
}
