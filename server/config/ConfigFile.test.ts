import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { ConfigFile } from './ConfigFile';

it('reads the file when it is created or changed, and ignores an invalid one', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'config-'));
  const path = join(folder, 'config.json');
  const changes: string[][] = [];
  const config = new ConfigFile(path, (keys) => changes.push(keys));
  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {});
  writeFileSync(path, '{ "colour": "red", "limits": { "draw": 3 } }');
  await vi.waitFor(() => expect(config.values).toEqual({ colour: 'red', limits: '{"draw":3}' }));
  writeFileSync(path, '{ "colour": ');
  await vi.waitFor(() => expect(complaint).toHaveBeenCalled());
  expect(config.values.colour).toBe('red');
  writeFileSync(path, '{ "colour": "blue", "limits": { "draw": 3 } }');
  await vi.waitFor(() => expect(changes).toEqual([['colour', 'limits'], ['colour']]));
  complaint.mockRestore();
  config.close();
  rmSync(folder, { recursive: true });
});
