import { t } from '../../core/texts/i18n';

/** A kind of text that can be written for the shop. */
export interface PromptKind {
  kind: string;
  /** Its name. */
  desc: string;
  /** Questions to begin with. */
  options: string[];
}

const KINDS = ['post', 'newArrival', 'offer', 'greeting', 'live', 'video'] as const;

export const promptKinds = (): PromptKind[] =>
  KINDS.map((kind) => ({
    kind,
    desc: t(`aiText_${kind}`),
    options: ([1, 2, 3] as const).map((number) => t(`aiText_${kind}_${number}`)),
  }));
