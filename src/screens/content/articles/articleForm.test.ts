import { expect, it } from 'vitest'
import { articleProblem, blankArticle, bodyOf, draftKeyOf, fieldsOf, streamedBody } from './articleForm'

it.each([
  [{ content: '', content_html: '<p>a</p>' }, '<p></p>'],
  [{ content_html: '<p>a</p>', content_text: 'b' }, '<p>a</p>'],
  [{ content_html_parts: ['<p>a', '</p>'], content_text_parts: ['b'] }, '<p>a</p>'],
  [{ content_text_parts: ['a', 'b'], content_text: 'c' }, '<p>a</p><p>b</p>'],
  [{ content_text: ' a<\n\n\nb\nc ' }, '<p>a&lt;</p><p>b<br>c</p>'],
  [{ title: 'a' }, undefined],
])('the body of %j', (payload, body) => expect(bodyOf(payload)).toBe(body))

it.each([
  [' ', '<p></p>'],
  ['1 < 2 <b', '<p>1 &lt; 2 &lt;b</p>'],
  ['Hello <b>you ', 'Hello <b>you'],
])('the stream %j', (buffer, body) => expect(streamedBody(buffer)).toBe(body))

it("the assistant's fields never touch the id or the body", () => {
  const fields = fieldsOf({ id: 9, content: 'x', title: 'a', group_id: '12', publish_at: 'soon' })
  expect(fields).toEqual({ title: 'a', group_id: 12 })
})

it('drafts are kept by document, or by folder for a new one', () => {
  const keys = [{ id: 7, group_id: 2 }, { group_id: 2 }, { group_id: 0 }].map(draftKeyOf)
  expect(keys).toEqual(['article-7', 'article-create-2', 'article-create-default'])
})

it('a title of one blank passes', () => {
  expect(articleProblem(blankArticle(1))).toBe('请输入文档标题')
  expect(articleProblem({ ...blankArticle(1), title: ' ' })).toBe('请输入文档内容')
})
