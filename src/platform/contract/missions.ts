import type { HttpReply, HttpRequest } from './http';

/** A request that must not arrive twice, such as a payment. */
export interface Mission {
  /** Made by the page. Nothing is ever sent twice under one id. */
  id: string;
  /** Whoever wants it. */
  account: string;
  /** An account's missions that could not be told apart afterwards have the same mark: only one of them is under way at a time. */
  mark: string;
  /** What the page will want to know of it, also when this host is gone. Encrypted on the disk. */
  note: string;
  request: HttpRequest;
}

export type MissionName = Omit<Mission, 'request'>;

export interface MissionEnd {
  /**
   * `unsent`: nothing has left this phone, since nobody could be reached or another one with this mark is under way.
   * `lost`: it was on its way when the network, the time or the host ended.
   */
  state: 'answered' | 'unsent' | 'lost';
  reply?: HttpReply;
  /** It is `unsent` because a full disk could not keep a note of it. */
  isDiskFull?: boolean;
  /** Milliseconds for which the service may still carry it out. */
  arrivesWithin: number;
}

/** Carries requests out to their end, whatever becomes of the page, and keeps the reply until the page has read it. */
export interface Missions {
  /** Asked again with the same id, it only tells how that one ended. */
  run(mission: Mission): Promise<MissionEnd>;
  /** Waits for its end; what this phone has never heard of is `unsent`. */
  end(id: string): Promise<MissionEnd>;
  /** Those whose end no page has taken, also of earlier runs of the host. */
  open(): Promise<MissionName[]>;
  /** Its end has been taken. */
  done(id: string): Promise<void>;
}
