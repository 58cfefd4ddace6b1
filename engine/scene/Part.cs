namespace Korval.Engine;

/// <summary>What the tree of a look is made of: nodes, and the components on them.</summary>
public abstract class Part;
