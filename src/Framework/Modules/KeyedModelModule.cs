/*
 * Gives a module for one keyed model collection its Setup and Install through the keyed model
 * extensions, so a subclass has only to name the four types.
 */
namespace Grellix.Framework;

/// <summary>A module that provides one keyed model collection and nothing else.</summary>
public abstract class KeyedModelModule<TDef, TData, TModel, TCollectionModel> : ScriptableModule
    where TDef : class
    where TData : UdObject
    where TModel : Model<TDef, TData>
    where TCollectionModel : KeyedModelBase<TDef, TData, TModel>
{
    public override void Setup(ModuleSetup module) => module.ProvidesKeyedModel<TDef, TData, TModel, TCollectionModel>();

    public override Task Install(Resolver resolver) => resolver.RegisterKeyedModel<TDef, TData, TModel, TCollectionModel>();
}
