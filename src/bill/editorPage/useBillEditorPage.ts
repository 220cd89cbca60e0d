import { useEffect, useLayoutEffect, useRef } from 'react';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillEditorParams, BillEditorSession } from '../editor/BillEditorSession';
import type { CoreBillEditorStore } from '../editor/CoreBillEditorStore';

/**
 * Opens a bill's editor with its page and closes it with the page; whatever would lose the bill asks
 * first. Gives what the header's back button does.
 */
export function useBillEditorPage<
  Store extends CoreBillEditorStore,
  Params extends BillEditorParams,
>(
  editor: BillEditorSession<Store, Params>,
  { navigation, route }: ScreenProps<Params | undefined>,
) {
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => editor.hasUnsavedWork,
    ask: editor.mayLeave,
    keepsWork: true,
  });

  // Whoever sees the editor may scan: by then it must be listening.
  useLayoutEffect(() => {
    editor.open();
    const isThere = () => navigation.getState().routes.some(({ key }) => key === route.key);
    return () => (isThere() ? editor.breakOff() : editor.close());
  }, [editor, navigation, route.key]);

  // The way to the payment must be open before the first one waits, and without the network.
  useEffect(() => {
    import('../paying/BillPayingScreen').catch(() => undefined);
  }, []);

  const knownParams = useRef(route.params);
  useEffect(() => {
    if (route.params === knownParams.current) return;
    knownParams.current = route.params;
    editor.reopen(route.params);
  }, [editor, route.params]);

  return leave;
}
