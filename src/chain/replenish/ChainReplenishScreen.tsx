import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { fieldScroll } from '../../components/list/fieldScroll';
import { PagedList } from '../../components/list/PagedList';
import { useReading } from '../../components/list/useReading';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainReplenishCell } from './ChainReplenishCell';
import { ChainReplenishStore } from './ChainReplenishStore';
import { ChainReplenishSuppsStore } from './ChainReplenishSuppsStore';

/** What ran short by the daily count, to be asked for or dropped. */
export const ChainReplenishScreen = observer(function ChainReplenishScreen({
  navigation,
  route,
}: ScreenProps<{ isWr?: boolean } | undefined>) {
  const { isWr = false } = route.params ?? {};
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ChainReplenishStore(new ChainReplenishSuppsStore()));
  const { supps } = store;
  const { curSelectedSupp, upstreams } = supps;

  const { read, unread } = useReading(() => supps.load(isWr), { subject: isWr });

  async function drop() {
    endEditing();
    if (!store.selectedKeys.length) return Toast.show(t('tickProposals'));
    const question = { message: t('isSureDropProposals'), showCancelBtn: true };
    if (await asyncConfirmAlert(question)) await store.handleInvalidBatch();
  }

  async function ask() {
    endEditing();
    try {
      const bill = await store.ask(isWr);
      if (bill && navigation.isFocused()) {
        navigation.navigate('ChainAskGoodsDetailsScreen', { id: bill.val });
      }
    } catch (error) {
      showError(error);
    }
  }

  const supplier = (
    <FormEditorBaseCell1
      title={t('upstream')}
      value={curSelectedSupp.name}
      placeholder={t(upstreams ? 'noUpstream' : 'select')}
      onPress={upstreams ? undefined : read}
      showSeparator
    />
  );
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('replenishRecords')} />
      <DuoContentSafeAreaView>
        {upstreams && upstreams.length > 1 ? (
          <DropdownMenu
            items={upstreams.map((one) => ({ key: one.id, title: one.name, one }))}
            onSelectItem={({ one }) => store.choose(one)}
          >
            {supplier}
          </DropdownMenu>
        ) : (
          supplier
        )}
        <Page>
          {curSelectedSupp.id ? (
            <PagedList
              renderScrollComponent={fieldScroll}
              key={curSelectedSupp.id}
              store={store}
              emptyText={t('nothingToReplenish')}
              renderItem={({ item }) => <ChainReplenishCell store={store} row={item} />}
            />
          ) : (
            unread
          )}
        </Page>
        <View style={styles.foot}>
          <CheckBoxText
            text={t('selectAll')}
            value={store.isAllSelected}
            onValueChange={() => withLoading(() => store.handleSelectAll()).catch(showError)}
          />
          <View style={styles.space} />
          <TouchableOpacity style={styles.drop} accessibilityRole="button" onPress={drop}>
            <Text style={styles.dropText}>{t('cancellation')}</Text>
          </TouchableOpacity>
          <ConfirmButton style={styles.ask} text={t('demandRequisition')} onPress={ask} />
        </View>
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    foot: {
      minHeight: 56,
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'flex-end',
      alignItems: 'center',
      columnGap: 12,
      paddingHorizontal: 16,
      paddingVertical: 4,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    space: { flex: 1 },
    drop: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 12 },
    dropText: { ...texts(theme).body, color: colors.qk_redColor },
    ask: { minWidth: 100, paddingHorizontal: 20 },
  });
}
