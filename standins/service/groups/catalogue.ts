// Data shared by all clients: configuration, feature flags, games, banners, advertisements, release notes.
import { group, Refusal } from '../api.ts';
import { whole } from '../fields.ts';

export default group((api, world) => {
  const { catalogue } = world;

  api.open.get('/api/client/bootstrap', () => ({
    revision: String(catalogue.revision),
    sections: catalogue.sections,
  }));

  // Turns the flag record into a list, so { chat: true } becomes [{ key: 'chat', enabled: true }].
  api.open.get('/api/features', () => ({
    flags: Object.entries(catalogue.flags).map(([key, enabled]) => ({ key, enabled })),
  }));

  api.open.get('/api/banners', () => catalogue.banners);

  api.open.get('/api/ad-slots/{slot_code}', ({ path }) => {
    const slot = catalogue.slots[path.slot_code];
    if (!slot) throw new Refusal('广告位不存在', { status: 404 });
    // An unknown slot is refused even with advertising off. While it is off, the reply is a copy
    // with no ads, so the stored slot keeps its own for when the setting changes back.
    return catalogue.advertising ? slot : { ...slot, ads: [] };
  });

  api.open.get('/api/release-notes', () => catalogue.releaseNotes);

  api.open.get('/api/games', () => world.games);

  // Filtering the games, not the guilds, lists a game once however many official guilds share it.
  api.open.get('/api/games/official', () =>
    world.games.filter((game) => [...world.guilds.values()].some((one) => one.is_official && one.game_id === game.id)),
  );

  api.open.get('/api/games/{id}/tags', ({ path }) => {
    const game = world.games.find((one) => one.id === whole(path.id));
    if (!game) throw new Refusal('游戏不存在', { status: 404 });
    return game.tags;
  });
});
