import { expect, test } from 'vitest';
import { maskSecrets } from './maskSecrets';

test.each([
  ['JSON', '{"sessionId":"s3cret","shopId":1}', '{"sessionId":***,"shopId":1}'],
  ['JSON with quotes inside', '{"password":"s3\\"cret","a":1}', '{"password":***,"a":1}'],
  ['JSON within JSON', '{"x":"{\\"mktToken\\":\\"s3cret\\",\\"a\\":1}"}', undefined],
  ['a form', 'apiKey=vx&sessionId=s3cret&language=en', 'apiKey=vx&sessionId=***&language=en'],
  ['a parameter', 'security_code: s3cret, mode: 1', 'security_code: ***, mode: 1'],
  ['a number', '{"securityCode":1234}', '{"securityCode":***}'],
  ['other text', 'the session ended; password changed', 'the session ended; password changed'],
])('%s', (_reason, line, masked) => {
  const result = maskSecrets(line);
  expect(result).not.toContain('s3cret');
  expect(result).not.toContain('1234');
  if (masked) expect(result).toBe(masked);
});

test('a picture in a line doesn’t hold up the application', () => {
  const line = `{"picture":"${'aB3x'.repeat(15_000)}"}`;
  const start = process.cpuUsage();
  expect(maskSecrets(line)).toBe(line);
  expect(process.cpuUsage(start).user).toBeLessThan(500_000);
});
