namespace Korval.Games.Bxb;

/// <summary>What so many of a symbol bring; symbols count from 1.</summary>
internal sealed record BxbGuideLineData(int SymbolId, int SymbolCount, string Award);
