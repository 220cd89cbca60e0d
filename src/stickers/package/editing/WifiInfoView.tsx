/*
 * Shows a row for the network's name and one for its password. Neither is marked as required, and
 * the values stay with the parent.
 */
import type { WifiInfo } from '../../stickerFunctions';
import { useTouchStickerConstant } from '../useTouchSticker';
import { EditableView } from './EditableView';
import { RowSeparator } from './SectionHeading';

interface Props {
  wifiInfo: WifiInfo;
  /**
   * Gets the whole object at each change: a new password comes together with the present wifiName,
   * so the parent can replace what it had.
   */
  onValueChange: (wifiInfo: WifiInfo) => void;
}

/** The network that customers may use. */
export function WifiInfoView({ wifiInfo, onValueChange }: Props) {
  const texts = useTouchStickerConstant().edit;
  return (
    <>
      <EditableView
        title={texts.wifiName}
        value={wifiInfo.wifiName}
        onValueChange={(wifiName) => onValueChange({ ...wifiInfo, wifiName })}
      />
      <RowSeparator />
      <EditableView
        title={texts.wifiPassword}
        value={wifiInfo.wifiPassword}
        onValueChange={(wifiPassword) => onValueChange({ ...wifiInfo, wifiPassword })}
      />
    </>
  );
}
