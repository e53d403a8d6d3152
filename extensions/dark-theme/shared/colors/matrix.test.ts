import { expect, test } from 'vitest';
import { DEFAULT_THEME } from '../settings.ts';
import { Matrix, applyColorMatrix, createFilterMatrix } from './matrix.ts';

test('the default dark theme only inverts', () => {
  expect(createFilterMatrix(DEFAULT_THEME)).toEqual(Matrix.invertNHue());
});

test.each([
  [{}, [255, 255, 255], [0, 0, 0]],
  [{}, [0, 0, 0], [255, 255, 255]],
  [{}, [24, 26, 27], [228, 230, 231]],
  [{ contrast: 90 }, [255, 255, 255], [13, 13, 13]],
  [{ brightness: 110, contrast: 90, sepia: 10 }, [255, 255, 255], [13, 13, 12]],
  [{ mode: 0, grayscale: 100 }, [255, 0, 0], [54, 54, 54]],
] as const)('with %j turns %j into %j', (change, color, expected) => {
  const matrix = createFilterMatrix({ ...DEFAULT_THEME, ...change });
  expect(applyColorMatrix(color, matrix)).toEqual(expected);
});
