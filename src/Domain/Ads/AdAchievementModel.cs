/*
 * Joins each advertising milestone's definition with its saved record, keeps these models by key,
 * and adds the system that reports them to the world.
 */
namespace Grellix.Domain;

/// <summary>An advertising milestone and whether it was reported.</summary>
public sealed class AdAchievementModel(Lifetime lifetime, AdAchievementDef def, AdAchievementData data) : Model<AdAchievementDef, AdAchievementData>(lifetime, def, data)
{
    public string Key => Def.key;

    public bool WasSent => Data.WasSent.Value;
}

public sealed class AdAchievementsModel(
    Lifetime lifetime, Func<AdAchievementDef, AdAchievementData, AdAchievementModel> factory, LookupCollection<AdAchievementDef> defs, UdAdAchievementsRepo repo)
    : KeyedSingleInstanceModel<AdAchievementDef, AdAchievementData, AdAchievementModel>(lifetime, factory, defs, repo.Lookup);

public sealed class AdAchievementsModule : KeyedModelModule<AdAchievementDef, AdAchievementData, AdAchievementModel, AdAchievementsModel>
{
    public override async Task Install(Resolver resolver)
    {
        // The models are registered first, because the system takes AdAchievementsModel in its
        // constructor.
        await base.Install(resolver);
        // The system is asked for only inside the installer, when a group is being put together.
        var world = await resolver.Get<World>();
        (await resolver.Get<IWorldRegistration>()).RegisterInstaller(group => group.Add(world.System<AdAchievementSystem>()));
    }
}
