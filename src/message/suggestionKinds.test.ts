import { expect, test } from 'vitest';
import { GradientColors, SolidColors } from '../components/theme/ThemeKit';
import { getMainTypeBySubType, MessageSubTypes, messageIconConfig } from './suggestionKinds';

test('each of the assistant’s suggestions stands under one head, which gives it its look', () => {
  expect(MessageSubTypes).toHaveLength(13);
  expect(getMainTypeBySubType('businessReport')).toBe('BUSINESS_REPORT');
  expect(getMainTypeBySubType('moveSpu')).toBe('SPU');
  const { red } = SolidColors;
  const type = getMainTypeBySubType('churnCust');
  expect(messageIconConfig(type, 'churnCust', false)).toMatchObject({
    name: expect.any(String),
    color: red,
    backgroundColor: `${red}1A`,
    viewSize: 48,
    size: 24,
    radius: 8,
  });
  expect(messageIconConfig(type, 'churnCust', true)).toMatchObject({
    color: '#FFF',
    backgroundColor: GradientColors.red,
    viewSize: 32,
    size: 20,
    radius: 16,
  });
});
