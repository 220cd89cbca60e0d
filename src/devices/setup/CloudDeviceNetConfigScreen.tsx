import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormScroll } from '../../components/form/FormScroll';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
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
  const styles = withPropsStyles(useTheme(), getStyles);
  const { input } = route.params;
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={t('cloudNetConfigTitle')} />
      <Setup key={`${input.source} ${input.deviceId}`} input={input} navigation={navigation} />
    </View>
  );
}

function Setup({ input, navigation }: Params & Pick<ScreenProps, 'navigation'>) {
  const [setup] = useState(
    () => new CloudDeviceSetup(new CloudDeviceNetConfigSession(input), navigation),
  );
  useEffect(() => setup.open(), [setup]);
  return <SetupPage setup={setup} />;
}

/** The page below its header. */
export function SetupPage({ setup }: { setup: CloudDeviceSetup }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DuoContentSafeAreaView style={styles.page}>
      <FormScroll contentContainerStyle={styles.content}>
        <DeviceCard setup={setup} />
        <SetupBody setup={setup} />
      </FormScroll>
      <PrinterFooter setup={setup} />
    </DuoContentSafeAreaView>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    content: { gap: 12, width: '100%', maxWidth: 600, alignSelf: 'center', padding: 16 },
  });
}
