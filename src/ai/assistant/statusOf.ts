/*
 * Maps the state of the link to a translated text and two colours. The table holds palette keys
 * instead of colours, so one table serves whatever palette the caller passes in.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import type { Palette } from '../chat/palette';
import type { LinkState } from './assistantTypes';

type Look = [text: TextKey, dot: keyof Palette, color: keyof Palette];

/**
 * The Record type makes the compiler ask for a look whenever LinkState gains a state.
 */
const LOOKS: Record<LinkState, Look> = {
  open: ['assistantOnline', 'success', 'textSecondary'],
  connecting: ['assistantConnecting', 'primary', 'onPrimarySoft'],
  reconnecting: ['assistantLinkBroken', 'primary', 'onPrimarySoft'],
  superseded: ['assistantStoppedReceiving', 'textQuaternary', 'textTertiary'],
  invalid: ['assistantSessionInvalidShort', 'textQuaternary', 'textTertiary'],
  disconnected: ['assistantDisconnected', 'textQuaternary', 'textTertiary'],
};

/** How the header tells the state of the link. */
export function statusOf(linkState: LinkState, colors: Palette) {
  // A value outside the type at run time looks disconnected instead of failing on the
  // destructuring.
  const [text, dot, color] = LOOKS[linkState] ?? LOOKS.disconnected;
  return { text: t(text), dot: colors[dot], color: colors[color] };
}
