import type { IncomingMessage, ServerResponse } from 'node:http';
import type { World } from '../world/world';

export interface PagePlace {
  world: World;
  address: string;
}

/** False when the path names no page. */
export async function servePage(
  _request: IncomingMessage,
  _response: ServerResponse,
  _url: URL,
  _place: PagePlace,
): Promise<boolean> {
  return false;
}
