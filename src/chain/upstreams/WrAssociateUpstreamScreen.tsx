/*
 * Lists the wholesalers linked to the shop; a tap on a name opens that wholesaler's suppliers. A
 * link can be ended in two ways, by the button in its row or through the header menu, which opens
 * the unbinding popup. Both ways end in the same reload of this screen's store. The popup needs
 * that callback because it works on a store of its own and can't touch the rows shown here.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { IconConfigs } from '../../components/icons/IconConfigs';
import { IconFont } from '../../components/icons/IconFont';
import { PagedList } from '../../components/list/PagedList';
import { ModalDropdown } from '../../components/popup/ModalDropdown';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { UnbindModal } from './UnbindModal';
import { UpstreamLinkRow } from './UpstreamLinkRow';
import { WrAssociateUpstreamStore } from './WrAssociateUpstreamStore';

/** The wholesalers to whom the shop is linked. */
export const WrAssociateUpstreamScreen = observer(function WrAssociateUpstreamScreen({
  navigation,
}: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // One store for the life of the screen, shared by the list and its rows.
  const [store] = useState(() => new WrAssociateUpstreamStore());
  // Catches its own failure, since neither the rows nor the popup handle a rejected reload. A
  // failed reload is therefore reported as such and isn't mistaken for a failed unlinking, which
  // the store has already dealt with by then.
  const reload = () => store.reload().catch(showError);
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('Associate upstream')}
        navigationRightItem={
          <ModalDropdown
            options={[t('endLink')]}
            onSelect={() => UnbindModal.show({ refreshHandle: reload })}
          >
            <IconFont {...IconConfigs.menuMore} color={colors.qk_primaryInfoColor} />
          </ModalDropdown>
        }
      />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          emptyText={stores.commonStore.unreached.partners ?? t('noUpstreamYet')}
          renderItem={({ item }) => (
            <View style={styles.row}>
              <UpstreamLinkRow
                store={store}
                link={item}
                onPress={() => navigation.navigate('WrUpstreamDetailScreen', item)}
                onUnlinked={reload}
              />
            </View>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The background belongs to a wrapper here and not to UpstreamLinkRow, which sets none and so
 * takes on the popup's colour there.
 */
function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    row: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
