/*
 * Turns each token back into text, so that one list shows where markup is split and what is
 * dropped, such as comments, script content and an unfinished tag.
 */
import { expect, test } from 'vitest';
import { tokensOf } from './html-tokens.ts';

test.each([
  ['1 < 2 <3 &amp; <b>', ['1 < 2 <3 &amp; ', '<b>']],
  [`<a title="a > b" href='"'>c</A >`, [`<a title="a > b" href='"'>`, 'c', '</a >']],
  ['a<!-- <b> -->b<!--> c<!doctype html></ >d<!-- e', ['a', 'b', ' c', 'd']],
  ['<script>"<b>"</style></SCRIPT>a<style>b', ['<script>', '</script>', 'a', '<style>']],
  ['a<img src="b.png', ['a']],
])('splits %s', (html, tokens) => {
  // Names arrive in lower case but `rest` is verbatim, so `</A >` becomes `</a >`.
  const texts = Array.from(tokensOf(html), (token) =>
    typeof token === 'string' ? token : `<${token.isEnd ? '/' : ''}${token.name}${token.rest}`,
  );
  expect(texts).toEqual(tokens);
});
