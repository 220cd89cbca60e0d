import { observer } from 'mobx-react-lite';
import { View } from 'react-native';
import type { DuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { keyboard } from '../../platform/keyboard';
import { PopupHost } from '../popup/PopupHost';
import { DuoMeasuredLayoutContext, type MeasuredLayout } from '../theme/DuoMeasuredLayout';
import { type AreaPickerOptions, AreaSheet, loadAreas } from './AreaPicker';
import type { Region } from './resolveArea';

interface Options extends AreaPickerOptions {
  /** The page that asks. */
  owner: Pick<DuoNewbieActivity, 'valid' | 'canMeasure' | 'subscribe'>;
  /** The pane of that page, wherever it is by now. */
  pane: { get(): MeasuredLayout };
}

/**
 * Opens the picker over the pane of the page that asks. It closes when the page goes or another one is
 * used, and what is chosen after that reaches nobody.
 */
export async function presentPaneAreaPicker({ owner, pane, ...options }: Options) {
  if (!owner.canMeasure()) return;
  keyboard.dismiss();
  const regions = await loadAreas(options);
  if (!owner.canMeasure() || !regions.length) return;
  const { selectedValue = [] } = options;
  const confirm = (names: string[]) => owner.valid() && options.onConfirm(names);
  const popup = PopupHost.show(
    <PaneSheet {...{ pane, regions, selectedValue }} onConfirm={confirm} />,
    {
      containerStyle: { alignItems: 'flex-start', justifyContent: 'flex-end' },
      onModalDidHidden: () => stopWatching(),
    },
  );
  const stopWatching = owner.subscribe(() => {
    if (!owner.canMeasure()) popup.close();
  });
}

interface SheetProps extends Pick<Options, 'pane' | 'onConfirm'> {
  regions: Region[];
  selectedValue: string[];
}

const PaneSheet = observer(function PaneSheet({ pane, ...props }: SheetProps) {
  const layout = pane.get();
  return (
    <DuoMeasuredLayoutContext value={layout}>
      <View testID="pane-sheet" style={{ marginLeft: layout.left, width: layout.width }}>
        <AreaSheet {...props} />
      </View>
    </DuoMeasuredLayoutContext>
  );
});
