import { saveStep } from './saveStep';

/**
 * A record as it is on the screen. Whoever asks something first takes it before his question: behind that the page follows
 * what others do, and nobody has agreed to what is new.
 */
export interface SeenRecord {
  id: number | string;
  /** Not every server counts them. */
  ver: number | undefined;
}

/** For the steps that saved records of one kind can take. */
export class SaveKeys {
  constructor(
    private readonly kind: string,
    private readonly onChanged?: () => void,
  ) {}

  /** `send` gets the record as it was seen: if somebody has changed it since, the server does nothing. */
  save<Seen extends SeenRecord, Reply>(
    seen: Seen,
    step: string,
    send: (form: Seen & { hashKey: string }) => Promise<Reply>,
  ): Promise<Reply> {
    return saveStep(
      `${this.kind} ${seen.id}`,
      step,
      (hashKey) => send({ ...seen, hashKey }),
      this.onChanged,
    );
  }
}
