import type { ScreenProps } from '../navigation/ScreenProps';

interface DuoEditorIntent {
  navigation: ScreenProps['navigation'];
  route: ScreenProps['route'];
  store: object;
}

type Capture = (
  navigation: DuoEditorIntent['navigation'],
  route: DuoEditorIntent['route'],
  store: object,
  reporter?: unknown,
) => DuoEditorIntent | null;

/**
 * Ties the saving of a bill to the pane in which its editor stands. Only a run with panes may take
 * `null` for a screen that has changed: on a phone there is never an intent.
 */
export const captureDuoCompletedEditorIntent: Capture = () => null;
export const captureDuoPayingEditorIntent: Capture = () => null;

export const isDuoCompletedEditorIntentCurrent = (_intent: DuoEditorIntent | null) => false;
export const isDuoPayingEditorIntentCurrent = (_intent: DuoEditorIntent | null) => false;
