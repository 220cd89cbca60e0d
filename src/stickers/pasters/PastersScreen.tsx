/*
 * Lists the shop's stickers and offers two ways to get more: collecting and scanning. The store
 * feeds the paged list, and a change to stickers makes it reload what is shown. Both buttons hand
 * over to functions outside the screen, which get the navigation to go on from there. The bar with
 * the buttons and the help icon lie over the list, so their measures depend on each other.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Touchable } from '../../components/form/Touchable';
import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { WithTextIcon } from '../../components/icons/WithTextIcon';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { AppConfig } from '../../core/AppConfig';
import { hasMakerPages } from '../../core/market/hasMakerPages';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { handleCollect } from '../collectStickers';
import { PastersStore } from '../PastersStore';
import { StickerSvc } from '../StickerSvc';
import { scanSticker } from '../scanSticker';
import { useStickerChanges } from '../useStickerChanges';
import { PasterCell } from './PasterCell';

/**
 * Route names for scanSticker, spread into its options beside the service and the navigation. They
 * must match the names under which the screens are registered.
 */
const WAYS = { bindRoute: 'PasterBindScreen', detailsRoute: 'PasterDetailScreen' };

/** The shop's touch stickers. */
export const PastersScreen = observer(function PastersScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Made once per mounted screen; the list and the collecting button work on this same store.
  const [store] = useState(() => new PastersStore());
  // No code is passed, unlike on the screens for a single sticker. A failed reload is dropped
  // here, as it runs unasked and would otherwise end as an unhandled rejection.
  useStickerChanges(() => store.reloadShown().catch(() => undefined));
  const { gradientColor } = useTheme().colors;
  // The help icon depends on hasMakerPages; without it the list and the bar stay as they are.
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('PastersScreen')} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          estimatedItemSize={150}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={Gap}
          renderItem={({ item }) => <PasterCell item={item} />}
        />
        {hasMakerPages() && (
          <Touchable
            style={styles.introduction}
            accessibilityRole="button"
            accessibilityLabel={t('explanation')}
            onPress={() => openHelpDoc(AppConfig.stickerDocId)}
          >
            <WithTextIcon
              backgroundColor={gradientColor}
              name="ic_tips"
              text={t('explanation')}
              size={20}
            />
          </Touchable>
        )}
        <View style={styles.bar}>
          <ConfirmButton
            style={styles.button}
            isOutlined
            text={t('stickerCollect')}
            onClick={() => handleCollect(store, navigation)}
          />
          <ConfirmButton
            style={styles.button}
            text={t('stickerScanToBind')}
            onClick={() => scanSticker({ operations: StickerSvc, navigation, ...WAYS })}
          />
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const Gap = () => <SeparatorLine height={10} transparent />;

function getStyles({ colors }: Theme) {
  // The bar covers the lower end of the list, so the list ends with 100 of padding to let the last
  // sticker scroll clear of it. The help icon stands at 96 for the same reason. A higher bar needs
  // both numbers raised.
  return StyleSheet.create({
    list: { paddingTop: 10, paddingBottom: 100 },
    introduction: { position: 'absolute', right: 20, bottom: 96 },
    bar: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      flexDirection: 'row',
      gap: 10,
      paddingHorizontal: 20,
      paddingVertical: 14,
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    button: { flex: 1 },
  });
}
