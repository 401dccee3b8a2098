/*
 * Maps each service type to how it is made; ProjectRoot builds one context per start and draws the
 * services from it with Get.
 */
using Common;
using kq.game.service;
using kq.game.wordfilter;
using kq.util;

/// <summary>The client's services, one of each for a run.</summary>
public sealed class MyContext : Context
{
    public MyContext() => MapBindings();

    void MapBindings()
    {
        Bind<IDataRepository>(() => new DataRepository());
        Bind<ServerHandler>();
        Bind<LoginHandler>();
        Bind<IUILayer>(() => new UILayer());
        Bind<UIController>();
        Bind<ChatController>();
        Bind<BattleController>();
        Bind<PlayerShareController>();
        Bind<PlayerController>();
        Bind<IWordFilter>(() => new WordFilter());
        // Binds a ready object, so AudioManager.Instance is read while the context is built.
        Bind(AudioManager.Instance);
    }
}
