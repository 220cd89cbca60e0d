import { CommonActions } from '@react-navigation/native';
import { captureSession } from '../../core/loading/captureSession';
import type { ScreenProps } from '../../navigation/ScreenProps';

/**
 * For a page that is done when the activity is saved whose editor it opens: the editor gets the
 * result as `onComplete`. Both pages close then, and nothing beneath them. Who has left meanwhile, or
 * changed shop or user, stays where he is.
 */
export function closeWithEditor(
  { navigation, route }: Pick<ScreenProps, 'navigation' | 'route'>,
  onComplete?: () => void,
) {
  const isSameSession = captureSession();
  const keys = () => navigation.getState().routes.map(({ key }) => key);
  const beneath = keys();
  const isPage = beneath.at(-1) === route.key;

  return () => {
    const [editor, ...rest] = keys().slice(beneath.length);
    const isBeneath = beneath.every((key, index) => keys()[index] === key);
    if (!isPage || !isBeneath || !editor || rest.length || !isSameSession()) return;
    const state = navigation.getState();
    onComplete?.();
    if (navigation.getState() !== state) return;
    // From here, the top page would close: that is still the editor.
    navigation.dispatch({ ...CommonActions.goBack(), source: route.key, target: state.key });
  };
}
