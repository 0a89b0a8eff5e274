/**
 * The services that the client already calls and that have not been built yet. Whoever builds one writes it in a file
 * of its own and takes its stand-in out here; when this file is empty, it goes.
 */
const nothing = () => {};

export const LivePreloader = { startPreload: nothing };

export class GameRepository {}

class OverGames {
  constructor(readonly repository: GameRepository) {}
}
export class LoadGameHomeUseCase extends OverGames {}
export class ResolveGameEnterUrlUseCase extends OverGames {}
