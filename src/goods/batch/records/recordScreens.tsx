import { t } from '../../../core/texts/i18n';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { AdjustmentList } from './AdjustmentList';
import { getPropName } from './GoodsAdjustmentStore';

export { GoodBatchPriceAdjustDetailsScreen } from './GoodBatchPriceAdjustDetailsScreen';
export {
  GoodsBatchDelDetailsScreen,
  GoodsBatchEnableAndDisableDetailScreen,
} from './GoodsStateDetails';
export {
  GoodsBatchSyncToShopDetailScreen,
  GoodsBatchSyncToShopsRecordScreen,
} from './syncRecords';

export const GoodsBatchDelRecordScreen = ({ navigation }: ScreenProps) => (
  <AdjustmentList
    kind="delete"
    title={t('deleteRecords')}
    navigation={navigation}
    onOpen={({ id }) => navigation.navigate('GoodsBatchDelDetailsScreen', { id })}
  />
);

export const GoodsBatchEnableAndDisableRecordScreen = ({ navigation }: ScreenProps) => (
  <AdjustmentList
    kind="state"
    title={t('enableRecords')}
    navigation={navigation}
    onOpen={({ id, val }) =>
      navigation.navigate('GoodsBatchEnableAndDisableDetailScreen', {
        id,
        enableGoods: Number(val) === 1,
      })
    }
  />
);

/** Changed properties; a record opens the goods with what they had and have. */
export const BatchOperateRecordsScreen = ({ navigation }: ScreenProps) => (
  <AdjustmentList
    kind="props"
    title={t('batchAdjustRecord')}
    navigation={navigation}
    onOpen={(record) =>
      navigation.navigate('GoodBatchPriceAdjustDetailsScreen', {
        id: record.id,
        propType: record.propName,
        propName: getPropName(record),
      })
    }
  />
);

export const GoodBatchPriceAdjustRecordsScreen = ({
  navigation,
  route,
}: ScreenProps<{ spuIds?: string } | undefined>) => (
  <AdjustmentList
    kind="price"
    title={t('adjustPriRecord')}
    spuIds={route.params?.spuIds}
    navigation={navigation}
    onOpen={({ id }) =>
      navigation.navigate('GoodBatchPriceAdjustDetailsScreen', { id, propType: 'price' })
    }
  />
);
