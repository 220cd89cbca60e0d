import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainSupplierRow } from './ChainSupplierRow';
import type { UpstreamLink } from './UpstreamSvc';
import { WrUpstreamDetailStore } from './WrUpstreamDetailStore';

/** A linked wholesaler, and who stands for him in the shop's own books. */
export const WrUpstreamDetailScreen = observer(function WrUpstreamDetailScreen({
  navigation,
  route,
}: ScreenProps<UpstreamLink>) {
  const { chainUniCode, chainOrgName } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new WrUpstreamDetailStore(chainUniCode));
  return (
    <View style={styles.page}>
      <NavigationHeaderWithRoute navigationTitleItem={chainOrgName} />
      <DuoContentSafeAreaView style={styles.page}>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ChainSupplierRow store={store} supplier={item} navigation={navigation} />
          )}
        />
      </DuoContentSafeAreaView>
    </View>
  );
});

const getStyles = ({ colors }: Theme) =>
  StyleSheet.create({ page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor } });
