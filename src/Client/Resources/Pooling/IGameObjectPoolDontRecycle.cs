namespace Framework;

/// <summary>Marks objects that can't be reused. A pool destroys them when they are returned.</summary>
public interface IGameObjectPoolDontRecycle;
