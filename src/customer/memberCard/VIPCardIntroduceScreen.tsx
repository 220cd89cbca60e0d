import { StyleSheet, Text } from 'react-native';
import { FormFooter } from '../../components/form/FormFooter';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DefaultCardModel } from './CardModel';
import { CardPreview } from './CardPreview';
import { VIPCardStore } from './VIPCardStore';

/** Tells a shop what a membership card is for, and opens it. */
export function VIPCardIntroduceScreen({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const shopName = stores.commonStore.shopDetail?.name ?? t('vipCard');

  async function open() {
    try {
      await withLoading(() => saveParameter('enable_vip_card', '1'));
      navigation.replace('VIPCardIndexScreen', { store: new VIPCardStore(), forceEdit: true });
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('vipCard')} />
      <DuoContentSafeAreaView>
        <Page>
          <CardPreview card={new DefaultCardModel({ shopName })} />
          <Text style={styles.text}>{t('memberCardIntro')}</Text>
        </Page>
        <FormFooter text={t('openMemberCard')} onClick={open} />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    text: { ...texts(theme).body, marginHorizontal: 35, textAlign: 'center' },
  });
}
