namespace Framework;

/// <summary>Marks objects that can be used only once. A pool destroys them when it gets them back.</summary>
public interface IGameObjectPoolDontRecycle;
