import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet } from 'react-native';
import { EmptyView } from '../../components/list/EmptyView';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
import { MarketingAppView } from '../tiles/MarketingAppView';
import { marketingTiles } from './marketingTiles';

/** What the shop can do to be visited more often. */
export const MarketingHomeScreen = observer(function MarketingHomeScreen() {
  const tiles = marketingTiles
    .filter(({ right }) => [right].flat().some(PermissionSvc.hasPermission))
    .map((tile) => ({ ...tile, title: t(tile.title) }));
  if (!tiles.length) return <EmptyView />;
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <MarketingAppView items={tiles} onItemPress={({ open }) => open()} />
    </ScrollView>
  );
});

const styles = StyleSheet.create({ page: { padding: 12, gap: 12 } });
