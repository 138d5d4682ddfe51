import { FetchHttpClient, HttpFailure, type HttpRequest } from '../platform/http-client';

export type Chance = (probability: number) => boolean;

/** Numbers between 0 and 1 that the same seed repeats. */
export function randomOf(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let value = Math.imul(state ^ (state >>> 15), 1 | state);
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value;
    return ((value ^ (value >>> 14)) >>> 0) / 4294967296;
  };
}

/** A network that fails before or after the server has done its work. */
export class UnreliableHttp extends FetchHttpClient {
  /** Nothing gets through any more. */
  dead = false;
  /** Everything does. */
  healthy = false;

  constructor(
    private readonly chance: Chance,
    private readonly duringRequest: () => Promise<void>,
    private readonly unanswered: Set<string>,
  ) {
    super();
  }

  override async send(request: HttpRequest) {
    const fails = !this.healthy && (this.dead || this.chance(0.12));
    if (fails) throw new HttpFailure(this.chance(0.5) ? -1 : 503, 'no answer', request.url);
    const response = await super.send(request);
    if (this.healthy) return response;
    if (this.chance(0.3)) await this.duringRequest();
    if (!this.chance(0.1)) return response;
    this.unanswered.add(request.url.split('/').at(-1)!);
    throw new HttpFailure(-1, 'answer lost', request.url);
  }
}
