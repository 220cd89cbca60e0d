import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListViewTextArrowCell } from '../../components/form/ListViewTextArrowCell';
import { PagedList } from '../../components/list/PagedList';
import { useTheme } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { StaffAccountStore } from '../StaffAccountStore';

/** The accounts that somebody had and nobody has now. */
export function StaffAccountScreen(
  props: ScreenProps<{ selectHandler: (account: string) => void }>,
) {
  const { navigation, route } = props;
  const { colors } = useTheme();
  const [store] = useState(() => new StaffAccountStore());

  function choose(account: string) {
    store.setSelectedAccount(account);
    route.params.selectHandler(account);
    navigation.goBack();
  }

  return (
    <View style={[styles.page, { backgroundColor: colors.qk_primaryBackgroundColor }]}>
      <NavigationHeaderWithRoute navigationTitleItem={t('chooseAccount')} />
      <DuoContentSafeAreaView style={styles.page}>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ListViewTextArrowCell
              arrowHidden
              title={item.account}
              tapHandler={() => choose(item.account)}
            />
          )}
        />
      </DuoContentSafeAreaView>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1 } });
