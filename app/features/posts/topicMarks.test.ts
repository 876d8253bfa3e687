import { topicsIn } from '#contract/titles'
import { expect, it } from 'vitest'
import { linkTopics } from './topicMarks'

it.each([
  ['#爬山# 周六出发', ['爬山']],
  ['#a#b#c#', ['a', 'c']],
  ['#a@ #a#', ['a']],
  ['第#1\n第#2', []],
  [`#${'长'.repeat(21)}# #短#`, ['短']],
])('finds the topics in "%s"', (text, topics) => {
  expect(topicsIn(text)).toEqual(topics)
})

it('links the first place of each topic and leaves the text as it was typed', () => {
  const html = '<p>#a&amp;"b&lt;#</p><p>$&amp; #a&amp;"b&lt;# #海#</p>'
  const linked = linkTopics(html, ['a&"b<', '海'], ['12', '15'])
  const { body } = new DOMParser().parseFromString(linked, 'text/html')
  expect(body.textContent).toBe('#a&"b<#$& #a&"b<# #海#')
  const links = [...body.querySelectorAll('a')].map((link) => [link.id, link.getAttribute('href')])
  expect(links).toEqual([
    ['talk12', '/pages/publish/topic?id=12&title=a%26%22b%3C'],
    ['talk15', '/pages/publish/topic?id=15&title=%E6%B5%B7'],
  ])
})
