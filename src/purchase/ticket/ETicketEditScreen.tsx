/*
 * Wraps ETicketForm in a full page with a navigation header. The page owns the store and shares it
 * with the form, so that leaving through the header can tell whether anything has been filled in.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ETicketEditStore } from './ETicketEditStore';
import { ETicketForm } from './ETicketForm';

const PHOTO_HEIGHT = 240;

/** The form of a ticket of one photo as a page. */
export function ETicketEditScreen(props: ScreenProps) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  // One store per mount: a new one on each render would lose the input.
  const [store] = useState(() => new ETicketEditStore());
  // hasChanges is passed as a function because this component is no observer; it reads the store
  // at the moment of leaving, not as it stood at the last render.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });
  return (
    <>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('newTicket')}
        onLeftClickHandler={leave}
        enableBackToHome="ask"
      />
      <DuoContentSafeAreaView style={styles.page}>
        <ETicketForm {...props} store={store} photoHeight={PHOTO_HEIGHT} />
      </DuoContentSafeAreaView>
    </>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
  });
}
