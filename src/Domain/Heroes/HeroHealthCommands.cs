using System.Numerics;

namespace Grellix.Domain;

/// <summary>Heals a hero.</summary>
/// <param name="HeroGuid">The hero.</param>
/// <param name="HpScale">The share of its full health that it has then.</param>
public readonly record struct SetHeroHealthCommand(string HeroGuid, float HpScale) : ICommand
{
    public SetHeroHealthCommand(string heroGuid) : this(heroGuid, 1)
    {
    }
}

public sealed class SetHeroHealthCommandHandler(HeroesModel heroes) : ICommandHandler<SetHeroHealthCommand>
{
    public void Execute(CommandContext context, SetHeroHealthCommand command)
    {
        var hero = heroes.GetByGuid(command.HeroGuid);
        hero.TemporaryDamage = BigDouble.Zero;
        hero.CurrentHealth = hero.Health * command.HpScale;
    }
}

/// <param name="HeroModel">The hero that was hit.</param>
/// <param name="Damage">What its resistance has left of the blow.</param>
public readonly record struct ApplyDamageHeroCommand(HeroModel HeroModel, BigDouble Damage) : ICommand;

public sealed class ApplyDamageHeroCommandHandler(GamePropertiesModel properties, LocationsModel locations) : ICommandHandler<ApplyDamageHeroCommand>
{
    public void Execute(CommandContext context, ApplyDamageHeroCommand command)
    {
        command.HeroModel.CurrentHealth = BigDouble.Max(BigDouble.Zero, command.HeroModel.CurrentHealth - command.Damage);
        if (!command.HeroModel.IsPlayer) return;
        Remember(GameProperties.Booleans.WasHurt);
        if (!locations.Current.IsMain) Remember(GameProperties.Booleans.WasHurtAway);

        void Remember(BoolGamePropertyName name)
        {
            if (!properties.Get(name)) context.Execute(new SetBoolGamePropertyCommand(name, true));
        }
    }
}

public readonly record struct RespawnHeroCommand(string HeroGuid) : ICommand;

public sealed class RespawnHeroCommandHandler : ICommandHandler<RespawnHeroCommand>
{
    public void Execute(CommandContext context, RespawnHeroCommand command) => context.Execute(new SetHeroHealthCommand(command.HeroGuid));
}

/// <summary>A dead hero comes back to life, healthy and without its load. Who has woken already loses nothing more.</summary>
/// <param name="HeroGuid">The hero.</param>
/// <param name="Home">The building beside which it wakes. Without one it wakes where it died.</param>
/// <param name="Position">The open ground beside that.</param>
public readonly record struct WakeHeroCommand(string HeroGuid, ConstructionModel? Home, Vector3 Position) : ICommand;

public sealed class WakeHeroCommandHandler(HeroesModel heroes) : ICommandHandler<WakeHeroCommand>
{
    public void Execute(CommandContext context, WakeHeroCommand command)
    {
        var hero = heroes.GetByGuid(command.HeroGuid);
        if (!hero.IsDead) return;
        context.Execute(new RespawnHeroCommand(hero.Guid));
        context.Execute(new EmptyCargoHeroCommand(hero.Guid));
        if (command.Home is { } home)
        {
            hero.Position = command.Position;
            context.Execute(new SetBiomKeyCommand(home.Biom, hero));
            context.Execute(new SwitchLocationZoneCommand(home.Def.locationZone ?? CoreConstants.LocationZones.At(command.Position)));
        }

        context.RequestUserDataSave();
    }
}

/// <summary>The player has freed a creature that was stuck. He can do so again after a while.</summary>
public readonly record struct UnstuckPlayerCommand : ICommand;

public sealed class UnstuckPlayerCommandHandler(GameData gameData, ITimeService time) : ICommandHandler<UnstuckPlayerCommand>
{
    public void Execute(CommandContext context, UnstuckPlayerCommand command) => gameData.LastUnstuck.Value = time.Now;
}

/// <summary>A hero has entered a biome, or left all.</summary>
public readonly record struct SetBiomKeyCommand(string? BiomKey, HeroModel HeroModel) : ICommand;

public sealed class SetBiomKeyCommandHandler : ICommandHandler<SetBiomKeyCommand>
{
    public void Execute(CommandContext context, SetBiomKeyCommand command) => command.HeroModel.Data.BiomKey.Value = command.BiomKey;
}
