/*
 * Shows the page that brings one cloud device onto the Wi-Fi. The route's input creates a session,
 * a CloudDeviceSetup wraps it, and the card, the body and the footer all receive that same object,
 * so they share one state. Opening and closing follow the mounting of Setup.
 */
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { FormScroll } from '../../components/form/FormScroll';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CloudDeviceNetConfigSession } from '../netConfig/CloudDeviceNetConfigSession';
import type { CloudDeviceNetConfigInput } from '../netConfig/netConfigTypes';
import { CloudDeviceSetup } from './CloudDeviceSetup';
import { DeviceCard } from './DeviceCard';
import { PrinterFooter } from './PrinterFooter';
import { SetupBody } from './SetupBody';

interface Params {
  input: CloudDeviceNetConfigInput;
}

/** Puts a cloud printer or a cloud scanner onto the shop's Wi-Fi. */
export function CloudDeviceNetConfigScreen({ navigation, route }: ScreenProps<Params>) {
  const { input } = route.params;
  // The key ties Setup to one device: another source or deviceId mounts it anew and closes the
  // former session. A change in other input fields alone keeps the running one.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('cloudNetConfigTitle')} />
      <Setup key={`${input.source} ${input.deviceId}`} input={input} navigation={navigation} />
    </Page>
  );
}

function Setup({ input, navigation }: Params & Pick<ScreenProps, 'navigation'>) {
  // The initializer function keeps later renders from building further sessions; the first one
  // stays for as long as Setup is mounted.
  const [setup] = useState(
    () => new CloudDeviceSetup(new CloudDeviceNetConfigSession(input), navigation),
  );
  // open returns its own ending, which React runs as the cleanup on unmount.
  useEffect(() => setup.open(), [setup]);
  return <SetupPage setup={setup} />;
}

/** The page below its header. */
export function SetupPage({ setup }: { setup: CloudDeviceSetup }) {
  return (
    <DuoContentSafeAreaView>
      <FormScroll contentContainerStyle={styles.content}>
        <DeviceCard setup={setup} />
        <SetupBody setup={setup} />
      </FormScroll>
      <PrinterFooter setup={setup} />
    </DuoContentSafeAreaView>
  );
}

const styles = StyleSheet.create({
  content: { gap: 12, width: '100%', maxWidth: 600, alignSelf: 'center', padding: 16 },
});
