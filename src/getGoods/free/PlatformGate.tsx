import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { EmptyView } from '../../components/list/EmptyView';
import { WaitingSign } from '../../components/list/WaitingSign';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { Page } from '../../duo/Page';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import { FreeHomeBar } from './FreeHomeBar';
import { askToLeaveAccount } from './leaveFreeAccount';

interface Props {
  onBack: () => void;
  children: ReactNode;
}

/** Holds its pages back until the suppliers' platform is open, and says why when it isn't. */
export const PlatformGate = observer(function PlatformGate({ onBack, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const store = useSupplierPlatform();
  const [reason, setReason] = useState('');
  const { isReady } = store;

  const open = useCallback(() => {
    setReason('');
    store.open().catch((error: Error) => setReason(error.message || t('listFailed')));
  }, [store]);
  useEffect(() => {
    if (!isReady) open();
  }, [isReady, open]);

  if (isReady) return children;
  return (
    <Page>
      <FreeHomeBar onBack={onBack} />
      {reason ? (
        <>
          <EmptyView desc={reason} containReload onReloadHandler={open} />
          <TouchableOpacity
            style={styles.leave}
            accessibilityRole="button"
            onPress={() => askToLeaveAccount()}
          >
            <Text style={styles.text}>{t('logOutOfAccount')}</Text>
          </TouchableOpacity>
        </>
      ) : (
        <WaitingSign />
      )}
    </Page>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    leave: { alignItems: 'center', padding: 24 },
    text: texts(theme).link,
  });
}
