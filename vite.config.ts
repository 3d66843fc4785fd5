import { readFile } from 'node:fs/promises';
import { fileURLToPath } from 'node:url';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import { defineConfig, type Plugin } from 'vite';

const path = (relative: string) => fileURLToPath(new URL(relative, import.meta.url));

/** In "standins" mode the pages use the chat and voice stand-ins; production bundles don't contain them. */
const standins = [
  { find: '@tencentcloud/lite-chat/professional', replacement: path('./standins/chat/sdk.ts') },
  { find: 'trtc-sdk-v5', replacement: path('./standins/voice/sdk.ts') },
];

/** The one file that the voice SDK loads by itself, for its noise reduction; see the setting TRTC_ASSETS_PATH. */
const denoiser: Plugin = {
  name: 'denoiser',
  async generateBundle() {
    const source = await readFile(path('./node_modules/trtc-sdk-v5/assets/denoiser-wasm.js'));
    this.emitFile({ type: 'asset', fileName: 'trtc/denoiser-wasm.js', source });
  },
};

/** Lists the lobby's files in index.html, so that the main window requests them beside the entry script, not after it. */
const firstScreenFiles: Plugin = {
  name: 'first-screen-files',
  transformIndexHtml(html, { bundle = {} }) {
    const chunks = Object.values(bundle).filter((file) => file.type === 'chunk');
    const wanted = new Set(chunks.filter(({ name }) => name === 'lobby'));
    for (const { imports } of wanted) {
      for (const chunk of chunks) if (imports.includes(chunk.fileName)) wanted.add(chunk);
    }
    const files = [...wanted].flatMap(({ fileName, viteMetadata }) => [fileName, ...(viteMetadata?.importedCss ?? [])]);
    return html.replace('data-first-screen=""', `data-first-screen="${files.filter((file) => !html.includes(file))}"`);
  },
};

export default defineConfig(({ mode }) => ({
  root: 'ui/app',
  publicDir: path('./resources'),
  plugins: [react(), tailwindcss(), denoiser, firstScreenFiles],
  resolve: {
    alias: mode === 'standins' ? standins : [],
    // The editor's library depends on an older markdown-it than the messages, but works with this version too.
    dedupe: ['markdown-it'],
  },
  build: {
    outDir: path('./dist/pages'),
    emptyOutDir: true,
    sourcemap: true,
    target: 'chrome140',
    chunkSizeWarningLimit: 2000,
    reportCompressedSize: false,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            // Few chunks, since each costs a request: the code that every window loads, the avatar code that the small
            // windows share, the providers for a signed-in user's pages, and the main window's first page.
            { name: 'start', tags: ['$initial'] },
            { name: 'people', test: /user-avatar\.tsx$/ },
            { name: 'providers', test: /app-providers\.tsx$/ },
            { name: 'lobby', test: /discover-page\.tsx$/ },
          ],
        },
      },
    },
  },
}));
