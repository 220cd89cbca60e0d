import { showError } from '../../components/popup/showError';
import type { WifiErrorReason } from '../wifi/describeWifiError';
import { Hint, SecondaryButton } from './pieces';
import { wifiCure } from './wifiCure';
import { wifiErrorText } from './wifiErrorText';

/** Why the phone's Wi-Fi doesn't do its part, and the page on which the user can put that right. */
export function WifiTrouble({ reason }: { reason: WifiErrorReason }) {
  const cure = wifiCure(reason);
  return (
    <>
      <Hint>{wifiErrorText(reason)}</Hint>
      {cure ? (
        <SecondaryButton text={cure.label} onPress={() => cure.act().catch(showError)} />
      ) : null}
    </>
  );
}
