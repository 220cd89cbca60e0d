import type { ScreenProps } from '../navigation/ScreenProps';

interface DuoBackAction {
  (): void;
  cancel(): void;
  isCurrent(): boolean;
}

/** The way in which panes close a bill editor. On a phone the editor just goes back. */
export function resolveDuoBillEditorHeaderBack(
  _event: unknown,
  _navigation: ScreenProps['navigation'],
  _route: ScreenProps['route'],
  _store: object,
): DuoBackAction | undefined {
  return undefined;
}

interface HeaderBack<Result> {
  capable: boolean;
  navigation: ScreenProps['navigation'];
  route: ScreenProps['route'];
  store: object;
  onBack: () => Result;
}

export function runDuoBillEditorHeaderBack<Result>({ onBack }: HeaderBack<Result>): Result {
  return onBack();
}
