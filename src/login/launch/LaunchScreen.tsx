/*
 * Starts LaunchStore and shows the launch animation until the store either navigates away or
 * reports a syncError. An error replaces the animation with its message, a button that tries again
 * and a link to the login. The store decides where the user goes; the screen only draws its state.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { EmptyView } from '../../components/list/EmptyView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { TextLink } from '../page/TextLink';
import { LaunchAnimation } from './LaunchAnimation';
import { LaunchStore } from './LaunchStore';

/** The first screen: goes on in the last session or leads to the login. */
export const LaunchScreen = observer(function LaunchScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  // One store for the life of the screen, so that the effect starts and leaves the same one.
  const [store] = useState(() => new LaunchStore());

  useEffect(() => {
    kzconsole.log('App进入LaunchScreen');
    store.start();
    // Tells the store that the screen is gone, so that neither a waiting retry nor late data
    // navigates afterwards.
    return () => store.leave();
  }, [store]);

  if (!store.syncError) return <LaunchAnimation hasWords={store.hasWords} />;
  return (
    <SafeAreaView style={styles.page}>
      <StatusBar translucent backgroundColor="transparent" />
      <View style={styles.fill}>
        <EmptyView desc={store.syncError.message || ''} />
      </View>
      <ConfirmButton text={t('reload')} onClick={() => store.syncDataWithLoading()} />
      <View style={styles.other}>
        <TextLink text={t('logInAgain')} onPress={() => store.enterToLogin()} />
      </View>
    </SafeAreaView>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: {
      flex: 1,
      width: '100%',
      maxWidth: 480,
      alignSelf: 'center',
      padding: 24,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    fill: { flex: 1 },
    other: { alignSelf: 'center', marginTop: 16 },
  });
}
