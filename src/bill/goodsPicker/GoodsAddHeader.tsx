import { StyleSheet } from 'react-native';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { DuoGoodsSelectionSearchTitle } from './DuoGoodsSelectionSearchTitle';

interface Props {
  /** Each kind of bill keeps its own searches. */
  historyKey: string;
  defaultSearchText?: string;
  onSearch: (text: string) => void;
  /** Makes new goods, where the bill may have some. */
  onAdd?: () => Promise<void>;
}

/** The search field above the goods, with the way to new ones. */
export function GoodsAddHeader(props: Props) {
  const { historyKey, defaultSearchText, onSearch, onAdd } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <NavigationHeaderWithRoute
      isTitleWide
      navigationTitleItem={
        <DuoGoodsSelectionSearchTitle
          historyKey={historyKey}
          defaultValue={defaultSearchText}
          onTextChange={onSearch}
        />
      }
      navigationRightItem={onAdd && t('add')}
      rightTitleStyle={styles.add}
      onRightClickHandler={() => onAdd?.().catch(showError)}
      statusBarStyle="dark-content"
      enableBackToHome="ask"
    />
  );
}

const getStyles = ({ colors }: Theme) =>
  StyleSheet.create({ add: { color: colors.qk_primaryColor } });
