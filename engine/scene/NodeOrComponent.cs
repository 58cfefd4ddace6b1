namespace Korval.Engine;

/// <summary>The base class of everything that can be added to a node: child nodes and components.</summary>
public abstract class NodeOrComponent;
