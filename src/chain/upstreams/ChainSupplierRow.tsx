/*
 * Shows one supplier of a chain with the name bound to it, and runs the whole binding from its
 * button. A supplier that is already bound must first pass the store's check; then the customer
 * selection page opens, and its choice comes back through a handler. The handler has the store
 * save the binding and reload its list, so the row changes through its props and keeps no state of
 * its own.
 */
import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { ownedNavigation } from '../../duo/ownedNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ChainSupplier } from './UpstreamSvc';
import type { WrUpstreamDetailStore } from './WrUpstreamDetailStore';

interface Props {
  /**
   * The base type is enough here: ChainBindUpstreamStore extends it, so one row serves the tabbed
   * screen as well as the detail screen.
   */
  store: WrUpstreamDetailStore;
  supplier: ChainSupplier;
  navigation: ScreenProps['navigation'];
}

/** An upstream's supplier; the button chooses who stands for him in the shop's own books. */
export function ChainSupplierRow({ store, supplier, navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { suppName, boundFlag, localSuppName } = supplier;
  // The flag is optional and numeric: 1 means bound, while 0 and a missing flag both mean not
  // bound.
  const isBound = Boolean(boundFlag);

  // Called by the selection page, perhaps without a choice, in which case nothing is saved. The id
  // may come as text, but the store wants a number, so "42" is sent as 42.
  async function bind(chosen?: { id: number | string }) {
    if (!chosen) return;
    try {
      // The success message waits for the store's whole bind; if that throws, the error is shown
      // in its stead.
      await withLoading(() => store.bind(supplier, Number(chosen.id)));
      Toast.success(t('bindSuccess'));
    } catch (error) {
      showError(error);
    }
  }

  async function choose() {
    const page = ownedNavigation(navigation);
    // Only an existing binding needs leave to change. The check doesn't throw when it is refused:
    // it shows the message itself and gives undefined, which ends the step here before the
    // selection page opens.
    if (isBound && !(await withLoading(() => store.bindChangeCheck(supplier)))) return;
    page.navigate('CustomerSelection', {
      type: 'provider',
      emptyHidden: true,
      itemSelectedHandler: bind,
    });
  }

  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {suppName}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {isBound ? t('standsForSupplier', { name: localSuppName || HIDDEN }) : t('notBoundYet')}
        </Text>
      </View>
      <SecondaryButton isSmall text={t(isBound ? 'changeBinding' : 'bind')} onPress={choose} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
  });
}
