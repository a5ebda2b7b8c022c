using Startup;

namespace KX.Core;

/// <summary>Stands in every scene. The first one starts the game, and each announces its scene.</summary>
public abstract class StartUp : Behaviour
{
    /// <summary>The object that carries the managers and outlives every scene.</summary>
    public const string gameMgrName = Facade.ManagerObject;

    /// <summary>The one of the scene that came last.</summary>
    public static StartUp? instance { get; private set; }

    public virtual bool IsInitScene() => false;

    protected override void OnAdded()
    {
        instance = this;
        if (GameObject.Find(gameMgrName) is null)
        {
            if (IsFreeWalkMode())
            {
                OnFreeWalkStartUp();
                return;
            }

            GameObject.KeepAcrossScenes(new GameObject(gameMgrName));
            try
            {
                OnGameStartUp();
            }
            catch (Exception exception)
            {
                // Nothing would follow, and the player would wait for ever.
                Log.Exception(exception, this);
                if (!FileProblem.IsLasting(exception) && !FileProblem.IsLasting(exception.InnerException)) CrashLoopGuard.Fail(exception.Message);
                Application.ShowFailure(FileProblem.Explain(exception, Folders.Lasting));
                Application.Quit();
                return;
            }
        }

        if (Scenes.Loaded.Count == 1) OnEnterScene();
        else OnEnterAddtiveScene();
    }

    /// <summary>Once in a run, in the first scene.</summary>
    protected virtual void OnGameStartUp()
    {
    }

    protected virtual void OnFreeWalkStartUp()
    {
    }

    protected virtual void OnEnterScene()
    {
    }

    /// <summary>The scene came beside others that are still there.</summary>
    protected virtual void OnEnterAddtiveScene()
    {
    }

    /// <summary>Walking through a scene without the game around it.</summary>
    protected virtual bool IsFreeWalkMode() => false;
}
