namespace Grellix.Domain;

/// <summary>All creatures that act for the player, by generated key: one definition can have several.</summary>
public sealed class HeroRepoData : UdObject
{
    public readonly UdDict<HeroData> HeroByGuid;

    public HeroRepoData(UdArgs args) : base(args)
    {
        HeroByGuid = new(Child("list"), static args => new HeroData(args));
    }

    public HeroData PlayerHero => HeroByGuid.Get(CoreConstants.Heroes.PLAYER_GUID);
}
